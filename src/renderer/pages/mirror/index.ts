import { createApp } from 'vue'
import 'element-plus/dist/index.css'
import '../../icons/glyphs.css'
import '../../shared/theme/reset.css'
import '../../shared/theme/tokens.css'
import App from './app.vue'

// without the theme engine: this window looks the same by day and by night
createApp(App).mount('#app')
