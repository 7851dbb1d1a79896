/*
 * Treats the import of a view's code as a resource, so `Loaded` handles the wait, and a failed
 * import counts as a request that got no reply.
 */
import type { ComponentType } from 'preact';
import { NO_REPLY, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';

export type PortalViewLoader = () => Promise<{ View: ComponentType }>;

/** Draws a view whose code loads on first use. */
export function LazyView({ load }: { load: PortalViewLoader }) {
  const code = useResource(() => load().then(succeed, () => NO_REPLY), [load]);
  return <Loaded resource={code}>{({ View }) => <View />}</Loaded>;
}
