import '../../shared/theme/theme.ts'
import { createMemoryHistory, createRouter } from 'vue-router'
import { isBeforeLogin } from '../../account/use_proxy_form.ts'
import ProxyPage from '../../account/proxy_page.vue'
import { startPage } from '../../shared/start_page.ts'
import App from './app.vue'

const routes = [
  { path: '/', name: 'loginSet', redirect: '/proxy' },
  { path: '/proxy', name: 'proxy', component: ProxyPage },
]

shell.on('get_data', (_event, data) => {
  isBeforeLogin.value = (data as { type?: unknown } | undefined)?.type === 'login'
})
startPage(App, { plugins: [createRouter({ history: createMemoryHistory(), routes })] })
