import { type ReadonlySignal, signal, untracked } from '@preact/signals';
import { useLayoutEffect, useMemo } from 'preact/hooks';
import { language } from '../language.ts';
import { type Followed, onChanges } from './changes.ts';
import { withOtherReplies } from './early-replies.ts';
import { afterFirstReads } from './page-reads.ts';
import { fail, type Failure, isPassing, type Result } from './request.ts';

export type ResourceState<Data> =
  | { status: 'loading' }
  | { status: 'failed'; failure: Failure }
  /** `missing` is why something that the data can do without is not in it. */
  | { status: 'loaded'; data: Data; missing?: Failure | undefined };

export interface Resource<Data> {
  /** The first component to show it starts the load. */
  readonly state: ReadonlySignal<ResourceState<Data>>;
  /** The data, once loaded. Whatever shows it must also show a failure: draw `state` with the kit. */
  readonly data: Data | undefined;
  /** The data in hand, else the outcome of loading it. */
  load(): Promise<Result<Data>>;
  /** Asks again. What is shown stays until the answer comes; `quietly`, as when polling, also if none comes or
   * the server is too busy to give one. */
  reload(options?: { quietly: boolean }): Promise<Result<Data>>;
  /** Marks the data as out of date: it is asked for again now if shown, else when next wanted. */
  invalidate(): void;
  /** Reads again what is shown, after a write whose reply was lost. It stays when no answer comes. */
  recheck(): void;
  /** Asks for something else than before, so that what is shown goes at once. */
  restart(): void;
  /** Reads again what was read at least this long ago. What is shown stays when that fails for now. */
  renew(maxAgeMs: number): void;
  /** Changes the loaded data, after a save whose reply tells the new state. */
  update(change: (data: Data) => Data): void;
}

// A switch of branch or shop, or the assistant's work, outdates everything: shown resources reload at once, the others
// when next wanted. Only after a switch does the old data leave the screen first, and half-filled forms with it.
const shown = new Set<(options?: { quietly: boolean }) => void>();
let dataVersion = 0;
let scopeVersion = 0;

globalThis.addEventListener?.('vexla:data-changed', (event) => {
  dataVersion += 1;
  if (!(event instanceof CustomEvent && event.detail?.tool)) scopeVersion += 1;
  for (const refresh of shown) refresh();
});

// What the server words comes again in the new language. It is only an aid, so what is shown stays until then.
let languageRead = language.peek();
language.subscribe((now) => {
  if (now === languageRead) return;
  languageRead = now;
  dataVersion += 1;
  for (const refresh of shown) refresh({ quietly: true });
});

interface ResourceOptions {
  /** With it, what is shown stays when it cannot be refreshed for now, and this tells the user why. */
  tellStale?: (failure: Failure) => void;
}

/** Data from the server as a signal. Only the latest request counts: a late reply never replaces a newer one. */
export function createResource<Data>(
  read: () => Promise<Result<Data>>,
  { tellStale }: ResourceOptions = {},
): Resource<Data> {
  let latest: Promise<Result<Data>> | undefined;
  let inFlight = false;
  let readAt = 0;
  let loadedVersion = dataVersion;
  let loadedInScope = scopeVersion;

  const state = signal<ResourceState<Data>>(
    { status: 'loading' },
    {
      watched() {
        shown.add(refresh);
        // Signals may not be written while a component is subscribing.
        queueMicrotask(() => refresh());
      },
      unwatched: () => shown.delete(refresh),
    },
  );

  function refresh(options?: { quietly: boolean }) {
    void (options ? reload(options) : load());
  }

  async function readSafely(): Promise<Result<Data>> {
    try {
      return await untracked(read);
    } catch (error) {
      // A reply of an unexpected shape must end in the failed state, not in an endless spinner.
      reportError(error);
      return fail('');
    }
  }

  function reload(options?: { quietly: boolean }): Promise<Result<Data>> {
    if (options?.quietly && inFlight && latest) return latest;
    const keepsData = state.peek().status === 'loaded' && loadedInScope === scopeVersion;
    if (!keepsData && state.peek().status !== 'loading') state.value = { status: 'loading' };
    loadedVersion = dataVersion;
    loadedInScope = scopeVersion;
    inFlight = true;
    readAt = Date.now();

    const attempt: Promise<Result<Data>> = withOtherReplies(readSafely()).then((result) => {
      if (latest !== attempt) return latest ?? result;
      inFlight = false;
      const stays = keepsData && !result.ok && isPassing(result);
      if (stays && options?.quietly) return result;
      if (stays && tellStale) {
        latest = undefined;
        tellStale(result);
        return result;
      }
      state.value = result.ok ? { status: 'loaded', data: result.data } : { status: 'failed', failure: result };
      return result;
    });
    latest = attempt;
    return attempt;
  }

  function load(): Promise<Result<Data>> {
    if (!latest || loadedVersion !== dataVersion) return reload();
    if (inFlight) return latest;
    const current = state.peek();
    return current.status === 'loaded' ? Promise.resolve({ ok: true, status: 200, data: current.data }) : reload();
  }

  function invalidate() {
    if (shown.has(refresh) || inFlight) void reload();
    else latest = undefined;
  }

  function recheck() {
    if (!shown.has(refresh)) return;
    // What was asked before the write does not tell its outcome.
    inFlight = false;
    void reload({ quietly: true });
  }

  return {
    state,
    get data() {
      return state.value.status === 'loaded' ? state.value.data : undefined;
    },
    load,
    reload,
    invalidate,
    recheck,
    restart() {
      if (state.peek().status === 'loaded') state.value = { status: 'loading' };
      invalidate();
    },
    renew(maxAgeMs) {
      if (!latest || Date.now() - readAt < maxAgeMs) return;
      if (shown.has(refresh)) void reload({ quietly: true });
      else invalidate();
    },
    update(change) {
      const current = state.peek();
      if (current.status === 'loaded') state.value = { status: 'loaded', data: change(current.data) };
      // A read that began before this change would undo it.
      if (inFlight) void reload();
    },
  };
}

/** A resource for the frame around a page, which lets the page's own data arrive first. */
export function createBackgroundResource<Data>(read: () => Promise<Result<Data>>): Resource<Data> {
  return createResource(() => afterFirstReads().then(read));
}

/** A resource that lives as long as its component, and starts afresh when one of `inputs` changes. */
export function useResource<Data>(read: () => Promise<Result<Data>>, inputs: unknown[] = []): Resource<Data> {
  return useMemo(() => createResource(read), inputs);
}

/** Lets writes under these paths outdate a resource, for as long as the component lives. */
export function useFollow<Source extends Followed>(resource: Source, ...paths: string[]): Source {
  useLayoutEffect(() => onChanges(paths, resource.invalidate, resource.recheck), [resource]);
  return resource;
}

/** Reads a shared resource again when the component opens, since colleagues change it meanwhile. */
export function useFresh(resource: Pick<Resource<unknown>, 'renew'>, maxAgeMs = 0): void {
  useLayoutEffect(() => resource.renew(maxAgeMs), []);
}
