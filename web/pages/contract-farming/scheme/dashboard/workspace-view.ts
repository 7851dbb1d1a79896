/*
 * Holds the chosen role and area together with the server's reply for them. openArea and setRole
 * replace the choices, view derives the query from them, and loadWorkspace then fetches with that
 * query. Each reply is stored beside the query it answers, which lets shownWorkspace tell a
 * current reply from one for an earlier choice.
 */
import { computed, signal } from '@preact/signals';
import { type PrimaryView, type SecondaryView, type Workspace, WORKSPACE_VIEWS } from '#contract/farming/workspace.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource, useFresh } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

export const viewerRoles = vocabulary({
  farming_manager: ['Scheme manager', 'Meneja wa mradi'],
  field_officer: ['Field officer', 'Afisa ugani'],
  settlement_reviewer: ['Settlement reviewer', 'Mkaguzi wa malipo'],
  executive: ['Executive', 'Mtendaji'],
});

export const primaryViews = vocabulary<PrimaryView>({
  overview: ['Overview', 'Muhtasari'],
  farmers: ['Farmers', 'Wakulima'],
  'field-work': ['Field work', 'Kazi za shambani'],
  harvest: ['Harvest', 'Mavuno'],
  settlements: ['Settlements', 'Malipo'],
  trace: ['History', 'Historia'],
});

export const secondaryViews = vocabulary({
  'farmers-directory': ['Directory', 'Orodha'],
  'farms-plots': ['Farms & plots', 'Mashamba na vitalu'],
  contracts: ['Contracts', 'Mikataba'],
  'input-distribution': ['Inputs', 'Pembejeo'],
  'visit-board': ['Visits', 'Ziara'],
  'crop-stages': ['Crop stages', 'Hatua za mazao'],
  advisories: ['Advisories', 'Ushauri'],
  issues: ['Issues', 'Matatizo'],
  'harvest-forecast': ['Forecast', 'Makadirio'],
  'intake-grading': ['Intake & grading', 'Mapokezi na madaraja'],
  'pending-review': ['Pending review', 'Yanasubiri ukaguzi'],
  approved: ['Approved', 'Yaliyoidhinishwa'],
  paid: ['Paid', 'Yaliyolipwa'],
  disputes: ['Disputes', 'Migogoro'],
});

interface Choices {
  role: string;
  primary: PrimaryView;
  /** Each primary view remembers its own. */
  secondaries: Partial<Record<PrimaryView, SecondaryView>>;
}

const choices = signal<Choices>({ role: 'farming_manager', primary: 'overview', secondaries: {} });

/**
 * Falls back to the first secondary view listed for the primary one. The object stays the same
 * until choices is replaced, and shownWorkspace relies on that identity.
 */
export const view = computed(() => {
  const { role, primary, secondaries } = choices.value;
  return { primary, secondary: secondaries[primary] ?? WORKSPACE_VIEWS[primary][0], role };
});

const answer = follow(
  createResource(async () => {
    // The very object is kept with the reply, not a copy, because it is compared by identity
    // later.
    const query = view.peek();
    return mapResult(await companyData.call('GET /contract-farming/workspace', { query }), (reply) => ({
      query,
      reply,
    }));
  }),
  '/contract-farming/workspace',
);

export const useFreshWorkspace = () => useFresh(answer);

/** The reply for the view on show; one for an earlier view counts as still loading. */
export function shownWorkspace(): Workspace | 'loading' | 'unavailable' {
  const state = answer.state.value;
  if (state.status !== 'loaded') return state.status === 'failed' ? 'unavailable' : 'loading';
  // Going from harvest to farmers and back makes a new view object, so the first harvest reply
  // does not count and the screen waits for the new one.
  if (state.data.query !== view.value) return 'loading';
  const { primary, secondary } = view.value;
  const { kpis, ...reply } = state.data.reply ?? {};
  // A loaded reply must name the same view it was asked for and carry a list of kpis. An empty
  // reply becomes an empty object, fails this test and counts as unavailable.
  const answersView = reply.primary === primary && reply.secondary === secondary;
  return answersView && Array.isArray(kpis) ? { ...reply, primary, secondary, kpis } : 'unavailable';
}

export async function loadWorkspace({ silent = false } = {}): Promise<void> {
  // The order matters: the trace view sends nothing, while a silent call still reloads and only
  // skips the toast.
  if (view.peek().primary === 'trace' || (await answer.reload()).ok || silent) return;
  toast(
    lang(
      'Live contract farming data is unavailable. Showing fallback view.',
      'Taarifa za kilimo cha mkataba hazipatikani kwa sasa.',
    ),
    'error',
  );
}

export function openArea(primary: PrimaryView, secondary?: SecondaryView): Promise<void> {
  const { role, secondaries } = choices.value;
  // Without a secondary view the remembered one stays: after farmers with contracts, a visit to
  // harvest and back returns to contracts. The signal is given a new object because changing the
  // old one in place would notify nobody. This must come before the load, which takes its query
  // from view.
  choices.value = { role, primary, secondaries: secondary ? { ...secondaries, [primary]: secondary } : secondaries };
  return loadWorkspace();
}

export function setRole(role: string): Promise<void> {
  // A new role starts at the overview and forgets the remembered secondary views.
  choices.value = { role, primary: 'overview', secondaries: {} };
  return loadWorkspace({ silent: true });
}
