import { fail, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';

const papers = createResource(() => import('./client-papers.tsx').then(succeed, () => fail('')));

/** The catalogue is large, so a client's profile loads it only when its Reports tab is opened. */
export function ClientPapersOnDemand({ clientId }: { clientId: string }) {
  return <Loaded resource={papers}>{({ ClientPapers }) => <ClientPapers clientId={clientId} />}</Loaded>;
}
