import { computed, type ReadonlySignal } from '@preact/signals';
import { type Result, succeed } from './request.ts';
import type { ResourceState } from './resource.ts';

/** The reading side of a resource. */
export interface Joined<Data> {
  readonly state: ReadonlySignal<ResourceState<Data>>;
  readonly data: Data | undefined;
  load(): Promise<Result<Data>>;
  reload(): Promise<Result<Data>>;
  renew(maxAgeMs: number): void;
}

/** What is worked out from several resources. `build` reads their `data`, and runs only when all are loaded. */
export function joined<Data>(sources: readonly Joined<unknown>[], build: () => Data): Joined<Data> {
  const state = computed((): ResourceState<Data> => {
    const states = sources.map((source) => source.state.value);
    const unready =
      states.find(({ status }) => status === 'failed') ?? states.find(({ status }) => status === 'loading');
    return unready && unready.status !== 'loaded' ? unready : { status: 'loaded', data: build() };
  });

  async function outcomeOf(reads: Promise<Result>[]): Promise<Result<Data>> {
    const failure = (await Promise.all(reads)).find((result) => !result.ok);
    const current = state.peek();
    return failure ?? succeed(current.status === 'loaded' ? current.data : build());
  }

  return {
    state,
    get data() {
      return state.value.status === 'loaded' ? state.value.data : undefined;
    },
    load: () => outcomeOf(sources.map((source) => source.load())),
    reload: () => outcomeOf(sources.map((source) => source.reload())),
    renew(maxAgeMs) {
      for (const source of sources) source.renew(maxAgeMs);
    },
  };
}
