import rendererConfig from '../../../base/config.ts'
import { readerHttpClient, type ReaderReply } from './reader_http_client.ts'

const { READER_API } = rendererConfig

/** The books of the reading service. */
export const reader_api = {
  getReaderBookDetail: (bookId: string): Promise<ReaderReply> =>
    readerHttpClient.get(READER_API.getBookDetail, { bookId }),
  getReaderBookAddress: (bookId: string): Promise<ReaderReply> =>
    readerHttpClient.get(READER_API.getBookAddress, { bookId, Type: '1' }),
  getTxtCatalog: (bookId: string): Promise<ReaderReply> => readerHttpClient.get(READER_API.getTxtCatalog, { bookId }),
  getTxtChapter: (bookId: string, chapterId: string | number): Promise<ReaderReply> =>
    readerHttpClient.get(READER_API.getTxtChapter, { bookId, chapterId }),
}
