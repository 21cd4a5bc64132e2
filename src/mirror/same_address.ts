import { BlockList, type Socket } from 'node:net'

type Peer = { readonly [K in 'remoteAddress' | 'remoteFamily']?: Socket[K] | undefined }

/** Whether the connection comes from this IPv4 address; the system may write it as an IPv6 one, in several ways. */
export function isFrom({ remoteAddress, remoteFamily }: Peer, address: string): boolean {
  if (!remoteAddress) return false // it has closed already
  const wanted = new BlockList()
  wanted.addAddress(address)
  return wanted.check(remoteAddress, remoteFamily === 'IPv6' ? 'ipv6' : 'ipv4')
}
