import { createApp } from 'vue'
import 'element-plus/dist/index.css'
import '../../icons/glyphs.css'
import '../../reading/reading.css'
import '../../shared/theme/reset.css'
import '../../shared/theme/tokens.css'
import App from './app.vue'

// without the theme engine: the reader chooses the book's background
createApp(App).mount('#page')
