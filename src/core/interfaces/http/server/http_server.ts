import express, { type Express, type NextFunction, type Request, type Response } from 'express'
import { errorMessage } from '../../../../base/error_message.ts'
import { ipcServer } from '../../../../base/ipc/ipc_server.ts'
import { needDataFolder } from '../../../platform/dao/data_folder.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { routes } from '../routes/index.ts'
import { coreAuthMiddleware, coreTokenMiddleware } from './core_auth_middleware.ts'
import { initCoreAuthContextFromProcessArgs } from './core_auth_runtime.ts'
import { parseBody } from './parse_body.ts'

/** Longer than pages keep an idle connection, so that no request meets a closing one. */
const KEEP_ALIVE_MS = 310_000

/** The core's local door: signed requests in, one envelope out. */
export function createHttpApp(): Express {
  initCoreAuthContextFromProcessArgs()
  const app = express()
  app.disable('x-powered-by').disable('etag').set('query parser', 'extended')
  app.use(crossOriginHeaders)
  app.use(coreTokenMiddleware)
  app.use(parseBody)
  app.use(coreAuthMiddleware)
  app.use((_request, _response, next) => {
    needDataFolder()
    next()
  })
  app.use(routes)
  app.use((request, response) => {
    response.status(404).send({ code: 404, msg: `path not found ${request.originalUrl}`, data: null })
  })
  app.use(answerFailure)
  return app
}

/** Listens on the loopback address only, and tells the main process how that went. */
export function startHttpServer(): Express {
  const app = createHttpApp()
  const { port } = UserContext.getInstance()
  const server = app.listen(port, '127.0.0.1', (error?: Error & { code?: string }) => {
    if (error) {
      void reportPortFailure(port, error).finally(() => process.exit(1))
      return
    }
    LOG_INF('服务已经启动:', '127.0.0.1', port)
    ipcServer.send('server_ready', '')
  })
  server.keepAliveTimeout = KEEP_ALIVE_MS
  return app
}

async function reportPortFailure(port: number, error: Error & { code?: string }): Promise<void> {
  if (error.code !== 'EADDRINUSE' && error.code !== 'EACCES') LOG_ERR('服务启动失败:', error)
  else {
    LOG_ERR(`端口 ${port} 被占用或无权限访问，尝试使用其他端口`)
    await ipcServer.sendLast('server_port_error', { port, error: error.code })
  }
}

function crossOriginHeaders(request: Request, response: Response, next: NextFunction): void {
  response.set({
    'Access-Control-Allow-Origin': '*',
    'Access-Control-Allow-Methods': 'PUT,POST,GET,DELETE,OPTIONS',
    'Access-Control-Allow-Headers':
      'content-type,Authorization,X-Core-Timestamp,X-Core-Nonce,X-Core-Body-Sha256,X-Core-Signature',
    // a page asks before each new address; this spares it the question the next time
    'Access-Control-Max-Age': '7200',
    'Content-Type': 'application/json;charset=utf-8',
  })
  if (request.method === 'OPTIONS') response.status(204).end()
  else next()
}

/** Express knows an error handler by its four parameters. */
function answerFailure(error: unknown, request: Request, response: Response, next: NextFunction): void {
  LOG_ERR(`[http] ${request.method} ${request.path} failed`, error)
  if (response.headersSent) next(error)
  else response.status(502).send(ResponseUtils.error(500, errorMessage(error)))
}
