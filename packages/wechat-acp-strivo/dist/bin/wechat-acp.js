#!/usr/bin/env node
/**
 * Stands for the WeChat bridge in development. Without `--daemon` it serves in the foreground; with it, it leaves such
 * a process behind. It knows the core only through the run address in its configuration.
 */
import { spawn } from 'node:child_process'
import { closeSync, existsSync, openSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout as delay } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'

const START_MS = 20_000
const STOP_MS = 5000
const RETRY_MS = 1000
const GOODBYE_MS = 2000
const UNREACHABLE = { error: '电脑端暂时无法处理，请稍后再试' }
const SCRIPT = fileURLToPath(import.meta.url)
const ending = new AbortController()

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    config: { type: 'string' },
    agent: { type: 'string' },
    cwd: { type: 'string' },
    daemon: { type: 'boolean' },
  },
})
const config = readJson(values.config ?? '')
if (!config.daemon) fail(`no configuration at ${values.config}`)
const { logFile, pidFile } = config.daemon
const [command] = positionals

if (command === 'status') say(runningPid() ? `wechat-acp: Running (pid ${runningPid()})` : 'wechat-acp: Stopped')
else if (command === 'stop') await stop()
else if (values.daemon) await startDaemon()
else await serve()

async function startDaemon() {
  if (runningPid()) fail(`already running (pid ${runningPid()})`)
  if (!config.agents?.[values.agent]) fail(`no agent named ${values.agent}`)
  const log = openSync(logFile, 'a', 0o600)
  const args = [SCRIPT, '--config', values.config, '--agent', values.agent, '--cwd', values.cwd]
  const child = spawn(process.execPath, args, { cwd: values.cwd, detached: true, stdio: ['ignore', log, log] })
  closeSync(log)
  child.unref()
  let isGone = false
  child.once('exit', () => (isGone = true))
  for (const end = Date.now() + START_MS; Date.now() < end && !isGone; await delay(20))
    if (runningPid() === child.pid) return say(`wechat-acp started (pid ${child.pid})`)
  fail(`the bridge did not start; see ${logFile}`)
}

async function stop() {
  const pid = runningPid()
  if (!pid) return say('wechat-acp: Stopped')
  process.kill(pid, 'SIGTERM')
  for (const end = Date.now() + STOP_MS; runningPid() === pid; await delay(20))
    if (Date.now() > end) process.kill(pid, 'SIGKILL')
  rmSync(pidFile, { force: true })
  say('wechat-acp: Stopped')
}

/** 0 unless the bridge that wrote the file still runs: its number may be another program's by now. */
function runningPid() {
  const pid = existsSync(pidFile) ? Number(readFileSync(pidFile, 'utf8')) : 0
  try {
    if (!pid || !process.kill(pid, 0)) return 0
    const place = `/proc/${pid}/cmdline`
    return existsSync('/proc/self') && !readFileSync(place, 'utf8').includes('wechat-acp') ? 0 : pid
  } catch {
    return 0
  }
}

async function serve() {
  writeFileSync(pidFile, String(process.pid))
  const login = readJson(join(config.storage.dir, 'token.json'))
  const place = join(config.storage.dir, 'sync-buf.json')
  let { cursor = '' } = readJson(place)
  /** The messages of one sender go to the core one after the other. */
  const tails = new Map()
  process.once('SIGTERM', () => {
    ending.abort()
    void Promise.race([Promise.all(tails.values()), delay(GOODBYE_MS)]).then(() => process.exit(0))
  })
  for (;;) {
    try {
      const { messages = [], cursor: next } = await callBot(login, 'getupdates', { cursor })
      // Kept before they are handed over: a message that does something must not do it twice.
      cursor = next ?? cursor
      writeFileSync(`${place}.tmp`, JSON.stringify({ cursor }))
      renameSync(`${place}.tmp`, place)
      for (const message of messages) {
        const sender = message.from_user_id
        const answered = (tails.get(sender) ?? Promise.resolve()).then(() => answer(login, message))
        tails.set(
          sender,
          answered.catch((error) => say(`message ${message.message_id}: ${error.message}`)),
        )
      }
    } catch (error) {
      say(error.message)
      await delay(RETRY_MS)
    }
  }
}

async function answer(login, message) {
  const { from_user_id: fromUserId, context_token: contextToken, message_id: messageId, items } = message
  const words = items.filter(({ type }) => type === 'text').map((item) => item.text)
  const turn = {
    promptText: words.join('\n'),
    prompt: items.filter(({ type }) => type === 'image'),
    contextToken,
    fromUserId,
    messageId,
    proxySessionId: `wechat:${fromUserId}`,
  }
  // Whoever has asked hears also that the core has ended, or this bridge is about to.
  const { reply, error, stopped } = await runTurn(turn).catch((failure) => {
    say(`message ${messageId}: ${failure.message}`)
    return UNREACHABLE
  })
  const said = reply || (stopped ? '' : error)
  if (said) await callBot(login, 'sendmessage', { msg: messageOf(fromUserId, contextToken, said) })
}

function messageOf(to, contextToken, said) {
  const item = { type: 1, text_item: { text: said } }
  return { to_user_id: to, client_id: `wechat-acp-${Date.now()}`, context_token: contextToken, item_list: [item] }
}

/** A turn may take longer than `fetch` waits for an answer. */
async function runTurn(turn) {
  const { promise, resolve, reject } = Promise.withResolvers()
  const headers = { 'content-type': 'application/json' }
  request(config.remoteControl.runUrl, { method: 'POST', headers, signal: ending.signal }, resolve)
    .on('error', reject)
    .end(JSON.stringify(turn))
  const response = await promise
  const body = JSON.parse(await text(response))
  // Somebody who may not command this computer hears nothing.
  if (response.statusCode === 403) return {}
  return response.statusCode === 409 ? UNREACHABLE : body
}

async function callBot({ baseUrl, token }, name, fields) {
  const { proxyUrl } = config.network
  const proxy = proxyUrl ? { dispatcher: new (await import('undici')).ProxyAgent(proxyUrl) } : {}
  const response = await fetch(`${baseUrl.replace(/\/+$/, '')}/ilink/bot/${name}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${token}` },
    body: JSON.stringify({ ...fields, base_info: { channel_version: '1.0.2' } }),
    ...proxy,
  })
  const answer = await response.json()
  if (!response.ok || answer.errcode)
    throw new Error(`${name}: HTTP ${response.status}, errcode=${answer.errcode ?? 0}`)
  return answer
}

function readJson(path) {
  try {
    return JSON.parse(readFileSync(path, 'utf8'))
  } catch {
    return {}
  }
}

function say(line) {
  console.log(line)
}

function fail(reason) {
  console.error(reason)
  process.exit(1)
}
