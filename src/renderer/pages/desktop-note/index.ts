import 'element-plus/dist/index.css'
import { createApp } from 'vue'
import '../../shared/theme/notes_font.css'
import '../../shared/theme/reset.css'
import '../../shared/theme/tokens.css'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import App from './app.vue'

createApp(App).use(svgIconPlugin).mount('#page')
