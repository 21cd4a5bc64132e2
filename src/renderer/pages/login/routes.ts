/*
 * Hangs the login, password, registration and WeChat pages as children under one landing frame,
 * with the bare root redirecting to /login. The login form is bundled up front, while the others
 * load on their first visit.
 */
import type { RouteRecordRaw } from 'vue-router'
import LandingFrame from './landing_frame.vue'
import LoginForm from './login_form.vue'

export const loginRoutes: readonly RouteRecordRaw[] = [
  {
    path: '/',
    name: 'loginIndex',
    component: LandingFrame,
    redirect: '/login',
    children: [
      { path: 'login', name: 'login', component: LoginForm },
      { path: 'forget', name: 'forget', component: () => import('./forget_password.vue') },
      { path: 'register', name: 'register', component: () => import('./register_account.vue') },
      { path: 'wechat', name: 'wechat', component: () => import('./wechat_login.vue') },
    ],
  },
]
