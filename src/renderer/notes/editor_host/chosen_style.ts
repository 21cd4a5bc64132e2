import { ref } from 'vue'
import { type EditorStyle, getEditorStyle } from '../state/editor_styles.ts'

/** The style that the style panels of this page show. */
export const chosenStyle = ref<EditorStyle>(getEditorStyle())
