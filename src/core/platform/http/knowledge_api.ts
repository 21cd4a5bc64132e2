import config from '../../../base/config.ts'
import type { CloudResponse } from './cloud_answer.ts'
import { type CloudClient, cloudClient } from './core_http_client.ts'

export class KnowledgeApi {
  private readonly client: CloudClient

  constructor(client = cloudClient) {
    this.client = client
  }

  /** The found text is in `data`, with `success` true. */
  searchPrompt({ query }: { readonly query: string }): Promise<CloudResponse<string>> {
    return this.client.post(config.URL_COMMON.knowledge_search_prompt, { query })
  }
}

export const knowledgeApi = new KnowledgeApi()
