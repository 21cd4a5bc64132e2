import { createApp } from 'vue'
import 'element-plus/dist/index.css'
import '../../icons/glyphs.css'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import '../../shared/theme/reset.css'
import '../../shared/theme/tokens.css'
import App from './app.vue'

// without the theme engine: paper stays white
createApp(App).use(svgIconPlugin).mount('#page')
