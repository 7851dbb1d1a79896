import { randomUuid } from '../uuid.ts';
import { isPassing, type Result } from './request.ts';

/**
 * For what a finished save hands on to another module. Without a reply it may have been booked there, so the same request
 * goes out once more, with its key. After a failure that `isPassing`, it is still not confirmed.
 */
export async function handOn<Data>(
  request: (headers: Record<string, string>) => Promise<Result<Data>>,
  // A key of its own: two equal payments of one guest are two, also within ten minutes.
  once: Record<string, string> = { 'idempotency-key': randomUuid() },
): Promise<Result<Data>> {
  const result = await request(once);
  return result.ok || !isPassing(result) ? result : request(once);
}
