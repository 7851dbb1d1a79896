import { computed, type ReadonlySignal } from '@preact/signals';
import { type Failure, type Result, succeed } from './request.ts';
import type { ResourceState } from './resource.ts';

/** The reading side of a resource. */
export interface Joined<Data> {
  readonly state: ReadonlySignal<ResourceState<Data>>;
  readonly data: Data | undefined;
  load(): Promise<Result<Data>>;
  reload(): Promise<Result<Data>>;
  renew(maxAgeMs: number): void;
}

function missingIn(state: ResourceState<unknown>): Failure | undefined {
  if (state.status === 'failed') return state.failure;
  return state.status === 'loaded' ? state.missing : undefined;
}

/**
 * What is worked out from several resources. `build` reads their `data`, and runs only when all are loaded. Those that
 * it can do without are its `extras`: one that failed has no `data`, and whatever shows the rest says so.
 */
export function joined<Data>(
  sources: readonly Joined<unknown>[],
  build: () => Data,
  extras: readonly Joined<unknown>[] = [],
): Joined<Data> {
  const all = [...sources, ...extras];
  const state = computed((): ResourceState<Data> => {
    const states = sources.map((source) => source.state.value);
    const extraStates = extras.map((source) => source.state.value);
    const unready =
      states.find(({ status }) => status === 'failed') ??
      [...states, ...extraStates].find(({ status }) => status === 'loading');
    if (unready && unready.status !== 'loaded') return unready;
    return { status: 'loaded', data: build(), missing: [...states, ...extraStates].map(missingIn).find(Boolean) };
  });

  async function outcomeOf(reads: Promise<Result>[]): Promise<Result<Data>> {
    const failure = (await Promise.all(reads)).slice(0, sources.length).find((result) => !result.ok);
    const current = state.peek();
    return failure ?? succeed(current.status === 'loaded' ? current.data : build());
  }

  return {
    state,
    get data() {
      return state.value.status === 'loaded' ? state.value.data : undefined;
    },
    load: () => outcomeOf(all.map((source) => source.load())),
    reload: () => outcomeOf(all.map((source) => source.reload())),
    renew(maxAgeMs) {
      for (const source of all) source.renew(maxAgeMs);
    },
  };
}
