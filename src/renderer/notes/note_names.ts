export { decodeName } from '../shared/note_names.ts'
