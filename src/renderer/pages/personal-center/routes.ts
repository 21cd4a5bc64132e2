import type { RouteRecordRaw } from 'vue-router'

const PAGES = {
  account: () => import('./account/account.vue'),
  editor: () => import('./editor/index.vue'),
  qvCloud: () => import('./cloud/qv_cloud.vue'),
  update: () => import('./update/update.vue'),
  about: () => import('./about.vue'),
  proxy: () => import('../../account/proxy_page.vue'),
  feedback: () => import('./feedback.vue'),
  other: () => import('./other/other.vue'),
}

export const routes: RouteRecordRaw[] = [
  {
    path: '/',
    name: 'personalCenter',
    redirect: '/account',
    children: Object.entries(PAGES).map(([name, component]) => ({ path: name, name, component })),
  },
]
