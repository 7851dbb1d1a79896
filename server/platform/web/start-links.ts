import { randomBytes } from 'node:crypto';

const PREFIX = '/api/start/';

/** Links that each open a session once, in any browser, through the support hand-over. */
export function createStartLinks(openSession: () => Promise<{ token: string }>) {
  const unused = new Set<string>();

  return {
    issue(): string {
      const path = PREFIX + randomBytes(18).toString('base64url');
      unused.add(path);
      return path;
    },
    serves: (path: string) => path.startsWith(PREFIX),
    async follow(path: string): Promise<Response> {
      const location = unused.delete(path)
        ? `/dashboard/?support_token=${(await openSession()).token}`
        : '/login/?expired=1';
      return new Response(null, { status: 303, headers: { location, 'cache-control': 'no-store' } });
    },
  };
}
