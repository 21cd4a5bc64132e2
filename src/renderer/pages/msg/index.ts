/*
 * Shows the reminder that last came with `notify_msg`: the handler stores it in a shallow ref,
 * whose change redraws the app; without a notice nothing is rendered.
 */
import '../../shared/theme/theme.ts'
import { createApp, h, shallowRef } from 'vue'
import { type ReminderNotice, readReminderNotice } from '../../../base/schedule/reminder_notice.ts'
import '../../shared/theme/reset.css'
import '../../shared/theme/tokens.css'
import App from './app.vue'

const notice = shallowRef<ReminderNotice>()

shell.on('notify_msg', (_record, { needNoticeItem }) => {
  if (typeof needNoticeItem === 'string') notice.value = readReminderNotice(needNoticeItem)
})
createApp({ render: () => notice.value && h(App, { notice: notice.value }) }).mount('#app')
