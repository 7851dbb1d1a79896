import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { formatPhone, isValidTzPhone, searchedPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import type { Resource, ResourceState } from '#core/requests/resource.ts';
import { SEARCH_PAUSE_MS } from '../../screen/search-box.tsx';
import { findOptions, hasPhone, namedFirst, numberSpellings, type Option } from './options.ts';

/** Where a picker's rows come from: give `options`, `load` or `search`. */
export interface OptionSource<Item> {
  /** A list in hand, or a resource that holds one. */
  options?: readonly Item[] | Pick<Resource<readonly Item[]>, 'state' | 'load'> | undefined;
  /** The resource that a list in hand was made from, so that its failure never reads as "No matches". */
  madeFrom?: Pick<Resource<unknown>, 'state' | 'load'>;
  /** Fetches the whole list when first needed, and again after a failure, an empty reply or a create. */
  load?: () => Promise<Result<readonly Item[]>>;
  /** Says what could not be loaded, in place of the server's reason. */
  failed?: string;
  /** Asks the server for the matches of each text. */
  search?: (text: string) => Promise<Result<readonly Item[]>>;
  /** What `search` depends on, such as a chosen customer. Rows that were found for another one are not offered. */
  dependsOn?: string | undefined;
}

function loadedRows<Rows>(state: ResourceState<Rows>): Rows | undefined {
  return state.status === 'loaded' ? state.data : undefined;
}

export function useOptionSource<Item extends Option>({
  options,
  madeFrom,
  failed,
  load,
  search,
  dependsOn,
  create,
}: OptionSource<Item> & { create?: unknown }) {
  const reply = useSignal<Result<readonly Item[]> | undefined>(undefined);
  const waiting = useSignal(false);
  const latest = useRef({ request: 0, pause: 0, text: '' });
  useEffect(() => () => clearTimeout(latest.current.pause), []);

  const resource = options && 'state' in options ? options : madeFrom;
  const state = resource?.state.value;
  const inHand = options && 'state' in options ? loadedRows(options.state.value) : options;
  const all = inHand ?? (reply.value?.ok ? reply.value.data : []);
  const replyFailure = reply.value?.ok === false ? reply.value : undefined;
  const failure = state?.status === 'failed' ? state.failure : replyFailure;

  function ask(read: () => Promise<Result<readonly Item[]>>, delay: number) {
    const request = (latest.current.request += 1);
    waiting.value = true;
    clearTimeout(latest.current.pause);
    latest.current.pause = window.setTimeout(async () => {
      const result = await read();
      if (request !== latest.current.request) return;
      reply.value = result;
      waiting.value = false;
    }, delay);
  }

  /** A server may know a number only as it is stored. */
  async function searchSpellings(typed: string, find: NonNullable<typeof search>) {
    let result = await find(typed);
    for (const spelling of new Set([searchedPhone(typed), ...numberSpellings(typed).flat()])) {
      if (!result.ok || result.data.length > 0) break;
      if (spelling !== typed) result = await find(spelling);
    }
    if (!result.ok || result.data.length > 0 || !isValidTzPhone(typed)) return result;
    // +255 754 300 101 and 0754 300 101 end alike.
    const ending = await find(formatPhone(typed).slice(-'300 101'.length));
    return mapResult(ending, (found) => found.filter((option) => hasPhone(option, typed)));
  }

  function want(text: string) {
    // The matches of a text are not the whole list.
    if (search && !text && latest.current.text) reply.value = undefined;
    latest.current.text = text;
    if (search) ask(() => searchSpellings(text.trim(), search), text ? SEARCH_PAUSE_MS : 0);
    else if (load && all.length === 0 && !waiting.value) ask(load, 0);
    else if (failure) void resource?.load();
  }

  useEffect(() => {
    if (!search || (!reply.peek() && !waiting.peek())) return;
    reply.value = undefined;
    want(latest.current.text);
  }, [dependsOn]);

  return {
    all,
    loading: waiting.value || state?.status === 'loading',
    failure:
      failure && (failed ?? failureText(failure, lang('Could not load the list.', 'Imeshindwa kupakia orodha.'))),
    /** The server's matches stand as they are, but never those of an earlier text. */
    matches: (candidates: readonly Item[], text: string, limit: number) =>
      search && !waiting.value
        ? findOptions(namedFirst(candidates, text), '', limit)
        : // Who types a new name must not be given one that is merely alike.
          findOptions(candidates, text, limit, !create && !search),
    want,
    /** What is still on its way goes too, or the next list would open with it. */
    forget() {
      clearTimeout(latest.current.pause);
      latest.current.request += 1;
      waiting.value = false;
      reply.value = undefined;
    },
  };
}
