/** A build's files carry its own names, so one that the server no longer has tells of a newer version. */
async function isGone(file: string): Promise<boolean> {
  const reply = await fetch(file, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined);
  return reply?.status === 404;
}

/** Whether a screen did not load because its build has been replaced. A lost connection says nothing of it. */
export async function isReplaced(failure: unknown): Promise<boolean> {
  const named = /(https?:\/)?\/\S+\.(js|css)/.exec(String(failure))?.[0];
  const own = document.querySelector<HTMLScriptElement>('script[type="module"][src]')?.src;
  const answers = await Promise.all([named, own].flatMap((file) => (file ? [isGone(file)] : [])));
  return answers.includes(true);
}
