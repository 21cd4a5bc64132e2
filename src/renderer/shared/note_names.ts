export { decodeName } from '../../base/note_name.ts'
