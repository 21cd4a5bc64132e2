import rendererConfig from '../../../base/config.ts'
import { cloudHttpClient } from './cloud_http_client.ts'

const { post } = cloudHttpClient
const { NOTE_PWD } = rendererConfig

/** The answer's code when none is set. */
export const NO_PASSWORD = 601

/** The account's reading password. Passwords travel as MD5 digests. */
export const notePasswordApi = {
  getNoteReadPwd: async (userId: string) => post<{ readPwd: string }>(NOTE_PWD.getNoteReadPwd, { userId }),
  addNoteReadPwd: async (userId: string, readPwd: string) => post(NOTE_PWD.addNoteReadPwd, { userId, readPwd }),
  updateNoteReadPwd: async (userId: string, oldReadPwd: string, newReadPwd: string) =>
    post(NOTE_PWD.updateNoteReadPwd, { userId, oldReadPwd, newReadPwd }),
  /** Code 700001 when the code from the phone is wrong. */
  findNoteReadPwd: async (userId: string, mobile: string, code: string, readPwd: string) =>
    post(NOTE_PWD.findNoteReadPwd, { userId, mobile, code, readPwd }),
  deleteNoteReadPwd: async (userId: string, readPwd: string) => post(NOTE_PWD.deleteNoteReadPwd, { userId, readPwd }),
}
