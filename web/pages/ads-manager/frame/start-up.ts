import { dropFromAddress } from '#shell/links/deep-link.ts';

const query = new URLSearchParams(location.search);

/** A platform's sign-in comes back with a key that works once. */
export async function finishArrivingSignIn(): Promise<void> {
  const confirm = query.get('confirm');
  if (!confirm) return;
  dropFromAddress('confirm', 'platform', 'desk', 'code', 'app');
  await (await import('../accounts/connect.tsx')).finishSignIn(confirm, query.has('desk'));
}
