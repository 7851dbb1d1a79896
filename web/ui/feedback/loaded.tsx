import { CircleAlert, RotateCw } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { type Failure, type FailureOptions, failureText, isNetworkFailure } from '#core/requests/request.ts';
import type { ResourceState } from '#core/requests/resource.ts';
import { Button } from '../actions/button.tsx';
import { WORDS } from '../common-words.ts';
import { EmptyState } from './empty-state.tsx';
import { Skeleton } from './skeleton.tsx';

/** What the kit needs of a resource to draw it. */
export interface Loadable<Data> {
  readonly state: { readonly value: ResourceState<Data> };
  reload(): unknown;
  /** Reads again what is at least this old. */
  renew?(maxAgeMs: number): void;
}

/** A part of a resource's data, such as the rows inside a reply, that loads and fails with it. */
export function partOf<Data, Part>(resource: Loadable<Data>, pick: (data: Data) => Part): Loadable<Part> {
  return {
    reload: () => resource.reload(),
    renew: (maxAgeMs) => resource.renew?.(maxAgeMs),
    state: {
      get value(): ResourceState<Part> {
        const state = resource.state.value;
        return state.status === 'loaded' ? { ...state, data: pick(state.data) } : state;
      },
    },
  };
}

/** The data, once loaded. For a figure that has a placeholder of its own; otherwise use `Loaded`. */
export function dataOf<Data>(resource: Loadable<Data> | undefined): Data | undefined {
  const state = resource?.state.value;
  return state?.status === 'loaded' ? state.data : undefined;
}

interface LoadFailureProps {
  failure: Failure;
  /** Says what could not be loaded. The server's reason is shown under it. */
  title?: string;
  /** Stands in for both when the server could not be reached. */
  unreachable?: string;
  /** Own words for the server's error codes. */
  codes?: FailureOptions['codes'] | undefined;
  onRetry?: () => unknown;
  retryLabel?: string;
}

export function LoadFailure({ failure, title, unreachable, codes, onRetry, retryLabel }: LoadFailureProps) {
  const whole = isNetworkFailure(failure) ? unreachable : undefined;
  const retry = onRetry && (
    <Button size="small" icon={RotateCw} onClick={() => onRetry()}>
      {retryLabel ?? WORDS.retry()}
    </Button>
  );
  return (
    <div class="load-failure" role="alert">
      <EmptyState
        compact
        icon={CircleAlert}
        tone="danger"
        title={whole ?? title ?? lang('Could not load', 'Imeshindwa kupakia')}
        action={retry}
      >
        {!whole && failureText(failure, { fallback: title && '', codes })}
      </EmptyState>
    </div>
  );
}

/** Over what did arrive. */
export function MissingPart({ resource, class: look = 'muted' }: { resource: Loadable<unknown>; class?: string }) {
  const state = resource.state.value;
  if (state.status !== 'loaded' || !state.missing) return null;
  return (
    <p class={look} role="status">
      {lang('Some details could not be loaded.', 'Baadhi ya taarifa hazikupakiwa.')}{' '}
      <Button variant="link" size="small" onClick={() => resource.reload()}>
        {WORDS.retry()}
      </Button>
    </p>
  );
}

interface LoadedProps<Data> {
  resource: Loadable<Data>;
  /** In place of the skeleton. */
  loading?: ComponentChildren;
  /** Says what could not be loaded. */
  failed?: string;
  codes?: FailureOptions['codes'] | undefined;
  children: (data: Data) => ComponentChildren;
}

/** Draws a resource: a skeleton, the failure with a retry button, or the data. */
export function Loaded<Data>({ resource, loading, failed, codes, children }: LoadedProps<Data>) {
  const state = resource.state.value;
  if (state.status === 'loading') return <>{loading ?? <Skeleton />}</>;
  if (state.status === 'failed')
    return <LoadFailure failure={state.failure} title={failed} codes={codes} onRetry={() => resource.reload()} />;
  return (
    <>
      <MissingPart resource={resource} />
      {children(state.data)}
    </>
  );
}
