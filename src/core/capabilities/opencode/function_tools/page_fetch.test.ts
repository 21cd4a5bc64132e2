import { expect, test } from 'vitest'
import { refuseLocalRedirects } from './page_fetch.ts'

test.each(['127.0.0.2', '0.0.0.0', '2130706433', 'localhost.', 'a.localhost', '[::1]', '[::ffff:127.0.0.1]'])(
  'a page from the web leads to no server of this computer, also by the name %s',
  async (host) => {
    const asked: string[] = []
    const fetchPage = refuseLocalRedirects(async (input) => {
      asked.push(new Request(input).url)
      return new Response('', { status: 302, headers: { location: `http://${host}:8080/delete` } })
    })
    await expect(fetchPage('https://a.com/')).rejects.toThrow('本机')
    expect(asked).toEqual(['https://a.com/'])
  },
)
