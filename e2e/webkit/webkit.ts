import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

const SMALLEST_WAIT_MS = 100;
const START_WITHIN_MS = 60_000;

export interface WebKitPage {
  goto(address: string): Promise<void>;
  /** Runs a function in the page. Like Playwright's, it can't use anything around it. */
  evaluate<Result, Given = undefined>(run: (given: Given) => Result | Promise<Result>, given?: Given): Promise<Result>;
  /** Clicks a button as a person does: only then may the page open a window. */
  press(name: string): Promise<void>;
  /** Goes on in the window that the page has opened. */
  goToNewWindow(): Promise<void>;
  close(): Promise<void>;
}

async function freePort(): Promise<number> {
  const server = createServer();
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const address = server.address();
  await new Promise((resolve) => server.close(resolve));
  if (typeof address === 'string' || !address) throw new Error('No free port');
  return address.port;
}

/** A window of WebKitGTK on a screen of its own, with no stored data. */
export async function openWebKit(miniBrowser: string): Promise<WebKitPage> {
  const driver = `http://127.0.0.1:${await freePort()}`;
  const screen = ['-a', '-s', '-screen 0 1360x900x24'];
  const program = spawn('xvfb-run', [...screen, 'WebKitWebDriver', `--port=${new URL(driver).port}`], {
    stdio: 'ignore',
    detached: true,
    // Without a graphics card, the threads that would draw on one crash now and then.
    env: { ...process.env, WEBKIT_SKIA_ENABLE_CPU_RENDERING: '1' },
  });

  async function send<Reply>(method: string, path: string, body?: object): Promise<Reply> {
    const reply = await fetch(driver + path, { method, ...(body && { body: JSON.stringify(body) }) });
    const { value }: { value: Reply & { error?: string; message?: string } } = await reply.json();
    if (!reply.ok) throw new Error(`${method} ${path}: ${value.error} ${value.message}`);
    return value;
  }

  const end = () => process.kill(-program.pid!);
  try {
    const patience = AbortSignal.timeout(START_WITHIN_MS);
    while (!(await send('GET', '/status').catch(() => patience.throwIfAborted()))) await pause(SMALLEST_WAIT_MS);
    const options = { binary: miniBrowser, args: ['--automation'] };
    const wanted = { capabilities: { alwaysMatch: { 'webkitgtk:browserOptions': options } } };
    const { sessionId } = await send<{ sessionId: string }>('POST', '/session', wanted);
    const session = `/session/${sessionId}`;
    await send('POST', `${session}/window/rect`, { x: 0, y: 0, width: 1360, height: 900 });

    return {
      async goto(address) {
        await send('POST', `${session}/url`, { url: address });
      },
      async evaluate(run, given) {
        const script = `const answer = arguments[arguments.length - 1];
          (async () => (${String(run)})(arguments[0]))().then((value) => answer({ value }), (error) => answer({ error: String(error) }));`;
        const { value, error } = await send<{ value: Awaited<ReturnType<typeof run>>; error?: string }>(
          'POST',
          `${session}/execute/async`,
          { script, args: [given ?? null] },
        );
        if (error) throw new Error(error);
        return value;
      },
      async press(name) {
        const value = `(//button[normalize-space(.)='${name}'])[last()]`;
        const found = await send<Record<string, string>>('POST', `${session}/element`, { using: 'xpath', value });
        await send('POST', `${session}/element/${Object.values(found)[0]}/click`, {});
      },
      async goToNewWindow() {
        const [shown, all] = await Promise.all([
          send<string>('GET', `${session}/window`),
          send<string[]>('GET', `${session}/window/handles`),
        ]);
        const handle = all.find((each) => each !== shown);
        if (!handle) throw new Error('No other window is open');
        await send('POST', `${session}/window`, { handle });
      },
      async close() {
        await send('DELETE', session).catch(() => undefined);
        end();
      },
    };
  } catch (error) {
    end();
    throw error;
  }
}
