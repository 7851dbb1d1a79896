import { succeed, type Result } from '#core/request.ts';
import { booksResource } from '../accounting-api.ts';
import { fetchDocuments } from '../documents/document-requests.ts';

/** Documents of every kind, read once for all the reports. */
export const allDocuments = booksResource(() => fetchDocuments());

/** Two reads at once. The first failure is the failure of both. */
export async function both<First, Second>(
  first: Promise<Result<First>>,
  second: Promise<Result<Second>>,
): Promise<Result<[First, Second]>> {
  const [one, other] = await Promise.all([first, second]);
  if (!one.ok) return one;
  return other.ok ? succeed([one.data, other.data]) : other;
}
