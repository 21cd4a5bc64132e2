/**
 * A network of two machines that exists only inside this one, for casts: both ends broadcast, and no packet of a trial
 * may reach a real network. Each machine is a network namespace, and one virtual cable joins the two.
 */
import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'

export const COMPUTER_ADDRESS = '10.77.0.1'
export const NOTEBOOK_ADDRESS = '10.77.0.2'

/** What starts a program on one of the machines, to be put before its command line. */
export type Machine = readonly [program: string, ...args: string[]]

export interface PrivateNetwork {
  readonly computer: Machine
  readonly notebook: Machine
  close(): void
}

/** Says why when the system lets nobody make one. */
export function canMakeNetwork(): boolean {
  try {
    execFileSync('unshare', ['-n', '-m', 'ip', 'link', 'add', 'probe', 'type', 'veth'], { stdio: 'pipe' })
    return true
  } catch (error) {
    const reason = error instanceof Error ? error.message.trim() : String(error)
    console.warn(`\n*** SKIPPED: no private network can be made here (${reason}) ***\n`)
    return false
  }
}

export async function makeNetwork(): Promise<PrivateNetwork> {
  const holders = [await holdMachine(), await holdMachine()] as const
  const [computer, notebook] = holders.map(({ pid }) => ['nsenter', '-t', String(pid), '-n', '-m', '--'] as const)
  const close = () => holders.forEach((holder) => holder.kill())
  if (!computer || !notebook) throw new Error('no namespaces')
  try {
    run(computer, `ip link add cast type veth peer name cast netns ${holders[1].pid}`)
    for (const [machine, address] of [
      [computer, COMPUTER_ADDRESS],
      [notebook, NOTEBOOK_ADDRESS],
    ] as const) {
      run(machine, `ip address add ${address}/24 broadcast + dev cast`)
      for (const device of ['lo', 'cast']) run(machine, `ip link set ${device} up`)
      run(machine, 'ip route add default dev cast')
    }
  } catch (error) {
    close()
    throw error
  }
  return { computer, notebook, close }
}

/**
 * The machine lives as long as this process, which ends with the one that has started it. It has a folder of its own
 * for displays: a virtual desktop knows a number to be taken only by the network that it sees, and would take over
 * somebody else's socket.
 */
async function holdMachine(): Promise<ChildProcess> {
  const displays = '/tmp/.X11-unix'
  const script = `mkdir -p ${displays} && mount -t tmpfs displays ${displays} && echo ready && exec cat`
  const holder = spawn('unshare', ['-n', '-m', 'sh', '-c', script], { stdio: ['pipe', 'pipe', 'inherit'] })
  await Promise.race([once(holder.stdout, 'data'), once(holder, 'exit')])
  return holder
}

function run([program, ...args]: Machine, command: string): void {
  execFileSync(program, [...args, ...command.split(' ')])
}
