import { MentraChatLocalController } from '../controllers/mentra_chat_local_controller.ts'
import { coreRouter } from './core_router.ts'

export const mentra_chat_local_router = coreRouter('/mentra-chat-local', MentraChatLocalController)
