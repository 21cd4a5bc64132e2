import rendererConfig from '../../../base/config.ts'
import { cloudHttpClient } from './cloud_http_client.ts'

const { post } = cloudHttpClient
const { URL_ABOUTUS, URL_COMMON, URL_MENTRA_CHAT, URL_SETTINGS, URL_UPDATE, URL_USER } = rendererConfig

type Fields = Record<string, unknown>

/** The latest published version of the program. */
export interface PublishedVersion {
  packageVersion: string
  /** Older installations are not offered the update. */
  packageMinVersion: string
  /** In any letter case. */
  packageMd5: string
  packageUrl: string
  /** One note a line. */
  packageRemark: string
}

/** The cloud's calls around the user: profile, settings, feedback, articles, updates. */
export const setting = {
  getCommonConfigByKey: async (key: string) => post<{ value: string }[]>(URL_COMMON.get_audit_config, { key }),
  getLoginToken: async (userId: string, sourceId: string, destId: string) =>
    post(URL_USER.get_login_token, { userId, sourceId, destId }),

  userFeedback: async (feedback: string, platform: string) => post(URL_SETTINGS.user_feedback, { feedback, platform }),
  userFeedbackList: async (userId: string, page: number, pageSize: number) =>
    post<{ list: unknown[] }>(URL_SETTINGS.user_feedback_list, { userId, sn: '', page, pageSize }),
  userFeedbackDetail: async (userId: string, feedbackId: string | number) =>
    post(URL_SETTINGS.user_feedback_detail, { userId, feedbackId }),
  userFeedbackSubmitMsg: async (userId: string, feedbackId: string | number, msg: string, userName: string) =>
    post(URL_SETTINGS.user_feedback_submitmsg, { userId, feedbackId, msg, userName }),
  userFeedbackUnread: async (userId: string) => post<number>(URL_SETTINGS.user_feedback_unread, { userId, sn: '' }),

  articleCollect: async (userId: string, url: string, source: string) =>
    post(URL_SETTINGS.user_addArticle, { userId, url, source }),
  addTemp: async (userId: string, url: string, title = '') =>
    post(URL_SETTINGS.user_addTemp, { userId, url, title, source: 'pc', version: '1' }),
  collectArticle: async (id: string | number) => post(URL_SETTINGS.collectArticle, { id }),
  deleteArticle: async (ids: string) => post(URL_SETTINGS.user_deleteArticle, { ids }),
  getArticleAcount: async (key: string, userId: string) => post(URL_SETTINGS.user_articleAcount, { userId, key }),
  getArticleList: async (userId: string, key: string, page: number, limit: number) =>
    post(URL_SETTINGS.user_articleList, { userId, key, page, limit }),
  getArticleDetail: async (id: string | number) => post(URL_SETTINGS.user_articleDetail, { id }),

  getProductInfoOther: async (pro?: string, channel?: string, tag?: string, ver?: string, type?: string) =>
    post<PublishedVersion>(URL_UPDATE.get_product_info_other, { pro, channel, tag, ver, type }),
  getUpdateLogInfo: async (appId: string) => post(URL_ABOUTUS.get_updateLog_info, { appId }),
  getPcLastUpdateInfo: async (appId: string, version: string) =>
    post<{ versionName: string; des: string }>(URL_ABOUTUS.get_pc_last_update_info, { appId, version }),

  updateUserInfo: async (detail: object) => post(URL_USER.update_user_info, { detail: JSON.stringify(detail) }),
  updateUserPhoto: async (userId: string, photo: string) => post(URL_USER.update_user_photo, { userId, photo }),
  saveUserSettings: async (userId: string, noteSettings: object) =>
    post(URL_USER.saveUserSettings, { userId, noteSettings: JSON.stringify(noteSettings) }),
  getUserSettings: async (userId: string) => post(URL_USER.getUserSettings, { userId }),

  saveVidiSettings: async (userId: string, settings: object = {}) =>
    post(URL_USER.saveVidiSettings, { userId, vidiSettings: JSON.stringify(settings) }),
  getVidiSettings: async (userId: string) => post(URL_USER.getVidiSettings, { userId }),
  getVidiTaskList: async (userId: string, pageNum = 1, pageSize = 1000) =>
    post(URL_USER.getVidiTaskList, { userId, pageNum, pageSize }),
  saveOrUpdateVidiTask: async (task: Fields) => post(URL_USER.saveOrUpdateVidiTask, task),
  saveOrUpdateRemoteControl: async (record: Fields) => post(URL_USER.saveOrUpdateRemoteControl, record),
  deleteVidiTask: async (id: string | number, userId: string) => post(URL_USER.delVidiTask, { id, userId }),
  updateVidiTaskStatus: async (id: string | number, userId: string, isEnabled: unknown) =>
    post(URL_USER.updateVidiTaskStatus, { id, userId, isEnabled }),
  getSkills: async (keyword: string, page: number, pageSize: number) =>
    post(URL_MENTRA_CHAT.getSkills, { keyword, page, pageSize }),
  getUserVidiSidebar: async (userId: string) => post(URL_MENTRA_CHAT.getUserVidiSidebar, { userId }),
  getUserModelList: async (userId: string) => post(URL_MENTRA_CHAT.getUserModelList, { userId }),
  saveUserModel: async (record: Fields) => post(URL_MENTRA_CHAT.saveUserModel, record),
  saveUserModelSelected: async (record: Fields) => post(URL_MENTRA_CHAT.saveUserModelSelected, record),
  delUserModel: async (record: Fields) => post(URL_MENTRA_CHAT.delUserModel, record),
  getUserModelKeyList: async (userId: string) => post(URL_MENTRA_CHAT.getUserModelKeyList, { userId }),
  getUserModelKeyInfo: async (record: Fields) => post(URL_MENTRA_CHAT.getUserModelKeyInfo, record),
  delUserModelKey: async (record: Fields) => post(URL_MENTRA_CHAT.delUserModelKey, record),

  getStorageCapacity: async (userId: string) => post(URL_USER.getStorageCapacity, { userId }),
  /** The used cloud space. */
  getUserStorageCapacityV2: async (userId: string) =>
    post<Record<string, unknown>>(URL_SETTINGS.getUserStorageCapacityV2, { userId }),
  /** The total cloud space. */
  getEffectiveByUserId: async (userId: string) =>
    post<Record<string, unknown>>(URL_SETTINGS.getEffectiveByUserId, { userId }),
  getLoginHistory: async (userId: string) =>
    post<{ pid: string; supportMixNote: unknown }[]>(URL_SETTINGS.getLoginHistory, { userId }),
  /** No record in a good answer: the free tokens are still to be offered. */
  grantActivateStatus: async (userId: string) => post(URL_SETTINGS.grantActivateStatus, { userId }),
  chatTokenGrant: async (userId: string) => post(URL_SETTINGS.chatTokenGrant, { userId }),
}
