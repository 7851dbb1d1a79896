import { computed, signal } from '@preact/signals';
import { type AdAccount, canAdvertise } from '#contract/ads-manager/account.ts';
import type { CampaignNode } from '#contract/ads-manager/campaign.ts';
import { type DraftStore, draftKey, openDraft } from '#core/drafts/draft-store.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { readStored, readStoredJson, writeStored } from '#core/storage/storage.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { type Fields, fieldsOf } from '#ui/form/field.ts';
import { activeClientId, PREFERRED_PLATFORM_KEY } from '../ads-data.ts';
import { besideAccount } from '../frame/account-options.ts';
import { mediaLibrary, mediaSpecs } from '../media/media-library.ts';
import { advertiserName } from '../preview/stored-ad.tsx';
import { type Draft, type DraftChange, type FlowOptions, freshDraft, type LoadedDraft } from './draft/draft.ts';
import { chooseMedia, withoutForeignMedia } from './draft/slots.ts';
import { withDefaultLocations, withoutForeignTargeting } from './draft/targeting.ts';
import { defaultAccount, keepCurrency } from './draft/targets.ts';

/** One draft, from the opening of the sheet to its submit. */
export interface Flow {
  readonly draft: LoadedDraft;
  readonly fields: Fields<Draft>;
  readonly isRestored: boolean;
  /** A text is a rule's refusal, and is shown instead. Answers whether the draft took the change. */
  change(changes: DraftChange | string): boolean;
  /** Whether closing would lose what was entered: only the draft of a new campaign is kept, once it has begun. */
  hasUnkept(): boolean;
  save(): void;
  /** The sheet is closed. What was begun waits for the next one. */
  leave(): void;
  /** For good: a later `save` stores nothing. */
  forget(): void;
}

export interface OfFlow {
  flow: Flow;
}

/** What must follow when other accounts are ticked. */
export function suitedToAccounts(draft: LoadedDraft): DraftChange {
  return { ...withDefaultLocations(draft), ...withoutForeignMedia(draft), ...withoutForeignTargeting(draft) };
}

/** A picture that took a while to arrive never replaces one that was chosen since `asked`. */
export function chooseArrived(flow: Flow, asked: LoadedDraft, mediaIds: string[]): boolean {
  return flow.draft.mediaIds === asked.mediaIds && flow.change(chooseMedia(flow.draft, mediaIds));
}

/** A draft without any of these does not come back. */
const comesBack = ({ objective, headline, budget }: Partial<Draft>) => Boolean(objective || headline || budget);

export interface LeftDraft {
  store: DraftStore<Partial<Draft>>;
  stored: Partial<Draft> | undefined;
}

/** The ad that was begun for the shown client. What another open tab is writing stays there. */
export async function findLeftDraft(): Promise<LeftDraft> {
  const clientId = activeClientId.peek() ?? '';
  const store = openDraft<Partial<Draft>>(draftKey(`ad:${clientId}`));
  // It once lay under a key of its own.
  const formerKey = `ads-draft:${tenantId()}:${actingUserId()}:${clientId}`;
  const former = readStoredJson<Partial<Draft>>(formerKey);
  if (former) store.write(former);
  writeStored(formerKey, null);
  const stored = former ?? store.read();
  const isElsewhere = await store.leaveToWriter();
  return {
    store,
    stored: !isElsewhere && Array.isArray(stored?.accountIds) && comesBack(stored) ? stored : undefined,
  };
}

export function startFlow(
  options: FlowOptions,
  accounts: AdAccount[],
  node: CampaignNode | undefined,
  left: LeftDraft,
): Flow {
  const fresh = freshDraft(options);
  let isKept = fresh.mode === 'new';
  const stored = isKept ? left.stored : undefined;
  const state = signal<Draft>({ ...fresh, ...stored, mode: fresh.mode });
  let known = state.peek();
  const library = mediaLibrary();
  const loaded = computed(() => ({
    ...state.value,
    accounts,
    campaign: node?.campaign,
    adSet: node?.adsets.find(({ adSetId }) => adSetId === fresh.adSetId),
    library: library.data ?? [],
    specs: mediaSpecs.data ?? [],
    companyName: advertiserName(),
  }));

  const flow: Flow = {
    get draft() {
      return loaded.value;
    },
    fields: fieldsOf(state),
    isRestored: Boolean(stored),
    change(changes) {
      if (typeof changes === 'string') {
        toast(changes, 'error');
        return false;
      }
      if (Object.keys(changes).length === 0) return true;
      const former = loaded.peek();
      state.value = { ...state.value, ...changes };
      const outdated = keepCurrency(former, loaded.peek());
      if (outdated) state.value = { ...state.value, ...outdated };
      return true;
    },
    hasUnkept() {
      const { brief, budget, name, appId, setName, mediaIds, links, keywords, interests, copy, aiRefs } = state.peek();
      const lists = [mediaIds, links, keywords, interests, Object.keys(copy), aiRefs];
      const isLost = fresh.mode !== 'new' || !comesBack(state.peek());
      return isLost && [brief, budget, name, appId, setName, ...lists.flat()].some(Boolean);
    },
    save() {
      // An unchanged draft may have been changed, or submitted, in another tab.
      if (isKept && state.peek() !== known) left.store.write(state.peek());
      known = state.peek();
    },
    leave() {
      flow.save();
      left.store.close();
    },
    forget() {
      if (isKept) left.store.write(undefined);
      isKept = false;
    },
  };

  const usable = accounts.filter(canAdvertise);
  const ticked = state.value.accountIds.filter((id) => usable.some(({ adAccountId }) => adAccountId === id));
  const first = defaultAccount(accounts, readStored(PREFERRED_PLATFORM_KEY) ?? undefined);
  // An older draft may hold accounts of several clients.
  const ofFirst = besideAccount(usable, ticked[0]).map(({ adAccountId }) => adAccountId);
  const kept = ticked.filter((id) => ofFirst.includes(id));
  flow.change({ accountIds: kept.length > 0 || !first || node ? kept : [first.adAccountId] });
  flow.change(suitedToAccounts(flow.draft));
  known = state.peek();
  return flow;
}
