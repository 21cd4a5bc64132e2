import { type Call, type Json, listField, Refusal, type Routes, textField } from '../server/call.ts'
import type { Store } from '../server/store.ts'
import { OWN_MODELS, OWN_MODELS_KEY, OWN_MODELS_PATH } from './own_models.ts'

interface Provider {
  readonly id: string
  readonly supplierId: string
  readonly name: string
  readonly baseUrl: string
  readonly apiKey: string
  readonly protocol: string
  readonly models: readonly Json[]
}

const OFFICIAL = [
  { code: 'glint-x2', name: 'Glint X2', tokenRate: '2' },
  { code: 'glint-x2-flash', name: 'Glint X2 Flash', tokenRate: '0.5' },
  { code: 'deepseek-v4-flash', name: 'deepseek-v4-flash', tokenRate: '1' },
].map((model) => ({ ...model, isSystem: '1', modalities: { input: ['text', 'image'], output: ['text'] } }))

/** Stands in a stored address for the cloud's own, whose port may change. */
const CLOUD = 'http://cloud.invalid'

/** Official models, the user's own providers, and which model the account has chosen. */
export class AssistantModels {
  private readonly providers
  private readonly chosen

  constructor(store: Store) {
    this.providers = store.table<Provider>('modelProviders')
    this.chosen = store.table<Json>('chosenModels')
  }

  /** A provider of one's own that answers: the development model, behind a key. */
  seedSample(userId: string, codes: readonly string[] = OWN_MODELS): void {
    this.providers.set(userId, 'sample', {
      id: 'sample',
      supplierId: 'custom_press',
      name: '社里的模型',
      baseUrl: `${CLOUD}${OWN_MODELS_PATH}`,
      apiKey: OWN_MODELS_KEY,
      protocol: '@ai-sdk/openai-compatible',
      models: codes.map((code) => ({ code, name: code, isDel: '0' })),
    })
  }

  routes(): Routes {
    const path = '/tavik-api/user/userModel/'
    return {
      [`${path}getUserModelList`]: ({ userId }) => [
        ...OFFICIAL,
        ...this.providers
          .all(userId)
          .flatMap(({ models, supplierId, protocol }) =>
            models.map(({ code, name }) => ({ code, name, isSystem: '0', supplierId, protocol })),
          ),
      ],
      [`${path}getUserModelKeyList`]: (call) =>
        this.providers.all(call.userId).map((provider) => {
          const { models: _models, ...key } = shownTo(call, provider)
          return { ...key, isDel: '0' }
        }),
      [`${path}getUserModelKeyInfo`]: (call) => {
        const provider = this.find(call.userId, textField(call, 'id'))
        if (!provider) throw new Refusal(500, '供应商不存在')
        return shownTo(call, provider)
      },
      [`${path}saveUserModel`]: (call) => {
        const field = (name: string) => textField(call, name)
        const models = listField(call, 'models').map((model) => ({ ...model, isDel: '0' }))
        const id = this.find(call.userId, field('id') || field('supplierId'))?.id ?? crypto.randomUUID()
        this.providers.set(call.userId, id, {
          id,
          supplierId: field('supplierId'),
          name: field('name'),
          baseUrl: field('baseUrl').replace(call.origin, CLOUD),
          apiKey: field('apiKey'),
          protocol: field('protocol'),
          models,
        })
      },
      [`${path}delUserModelKey`]: (call) => {
        const provider = this.find(call.userId, textField(call, 'id'))
        if (provider) this.providers.delete(call.userId, provider.id)
      },
      [`${path}saveUserModelSelected`]: (call) => {
        this.chosen.set(call.userId, 'model', { code: textField(call, 'code'), name: textField(call, 'name') })
      },
      '/tavik-api/user/settings/getUserVidiSidebar': ({ userId }) => ({
        tavikUserModelSelected: this.chosen.get(userId, 'model') ?? null,
      }),
    }
  }

  private find(userId: string, id: string): Provider | undefined {
    return this.providers.all(userId).find((provider) => id && (provider.id === id || provider.supplierId === id))
  }
}

const shownTo = ({ origin }: Call, provider: Provider): Provider => ({
  ...provider,
  baseUrl: provider.baseUrl.replace(CLOUD, origin),
})
