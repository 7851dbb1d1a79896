import type { ComponentType } from 'preact';
import { type Result, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';

export type PortalViewLoader = () => Promise<{ View: ComponentType }>;

const NOT_FETCHED: Result<never> = { ok: false, status: 0, data: { error: 'network_error' } };

/** Draws a view whose code loads on first use. */
export function LazyView({ load }: { load: PortalViewLoader }) {
  const code = useResource(() => load().then(succeed, () => NOT_FETCHED), [load]);
  return <Loaded resource={code}>{({ View }) => <View />}</Loaded>;
}
