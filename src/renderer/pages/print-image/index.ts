import { createApp } from 'vue'
import '../../editor/frame/printed_note.css'
import App from './app.vue'

createApp(App).mount('#app')
