import { useEffect, useState } from 'preact/hooks';
import { afterFirstReads } from '#core/requests/page-reads.ts';

/** False until the page's first reads have come: whatever can wait leaves the connections to them. */
export function useAfterFirstReads(): boolean {
  const [haveCome, setCome] = useState(false);
  useEffect(() => void afterFirstReads().then(() => setCome(true)), []);
  return haveCome;
}
