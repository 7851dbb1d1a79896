/*
 * Holds the changes a user can make to campaigns, ad sets and ads: switching, budget, deletion,
 * publishing and syncing from the platform. The single-record changes send one request, word its
 * outcome and pass through `orReadAgain`, which reloads the campaign tree if the change failed.
 * They resolve to a boolean, so callers can tell whether it went through.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { adsData, adsScope } from '../ads-data.ts';
import { syncInsights } from '../figures/figure-scope.ts';
import { friendlyError, runAds, savedText } from '../frame/failures.ts';
import { campaignTree } from './campaign-tree.ts';

export type EntityKind = 'campaigns' | 'adsets' | 'ads';

/** The platform may have taken a change whose reply was lost, so what it holds is read again. */
async function orReadAgain(change: Promise<boolean>): Promise<boolean> {
  const isDone = await change;
  // Not awaited, so the caller gets its answer without waiting for the reload.
  if (!isDone) void campaignTree().reload({ quietly: true });
  return isDone;
}

export function setStatus(kind: EntityKind, id: string, isOn: boolean) {
  // A dry run is accepted by the backend without touching the platform, so it gets its own words
  // in place of the usual saved text.
  const change = runAds(
    () =>
      adsData.call(`POST /ads-manager/${kind}/:id/status`, {
        params: { id },
        body: { status: isOn ? 'active' : 'paused' },
      }),
    ({ dryRun }) =>
      dryRun
        ? lang(
            'Live publishing is switched off, so nothing changed on the platform.',
            'Uchapishaji umezimwa, kwa hiyo hakuna kilichobadilika kwenye jukwaa.',
          )
        : savedText(),
  );
  return orReadAgain(change);
}

export function setBudget(kind: 'campaigns' | 'adsets', id: string, budgetTzs: number) {
  return orReadAgain(
    runAds(() => adsData.call(`POST /ads-manager/${kind}/:id/budget`, { params: { id }, body: { budgetTzs } })),
  );
}

export function deleteEntity(kind: EntityKind, id: string) {
  // `onPlatform` in the reply decides the wording, so the user learns whether the ad platform's
  // copy went too.
  const removal = runAds(
    () => adsData.call(`DELETE /ads-manager/${kind}/:id`, { params: { id }, bare: true, body: adsScope() }),
    ({ onPlatform }) =>
      onPlatform
        ? lang('Deleted here and on the platform', 'Imefutwa hapa na kwenye jukwaa')
        : lang('Deleted', 'Imefutwa'),
  );
  return orReadAgain(removal);
}

export function publishCampaign(id: string) {
  // Goes through `runRequest` and not `runAds`, because a failure here needs its own wording.
  const launch = runRequest({
    request: () => adsData.call('POST /ads-manager/campaigns/:id/launch', { params: { id } }),
    success: ({ dryRun }) =>
      dryRun
        ? lang(
            'Queued. Live publishing is switched off, so nothing is spending yet.',
            'Imewekwa foleni. Uchapishaji umezimwa, kwa hiyo bado hakuna matumizi.',
          )
        : lang('Campaign published', 'Kampeni imechapishwa'),
    // A 409 means the client's approval is still due, which is a state to wait out; other failures
    // get the common text.
    failure: (failure) =>
      failure.status === 409
        ? lang('Waiting for the client to approve this campaign.', 'Inasubiri mteja aidhinishe kampeni hii.')
        : friendlyError(failure),
  });
  return orReadAgain(launch);
}

/**
 * Without an id the sync isn't tied to one ad account.
 */
export async function syncLiveAds(adAccountId?: string): Promise<void> {
  const isSynced = await runAds(
    () => adsData.call('POST /ads-manager/live/sync', { body: { adAccountId } }),
    ({ campaigns = 0, adSets = 0, ads = 0 }) =>
      lang(
        `Synced ${counted(campaigns, 'campaign')}, ${counted(adSets, 'ad set')} and ${counted(ads, 'ad')}`,
        `Zimesawazishwa kampeni ${campaigns}, seti ${adSets} na matangazo ${ads}`,
      ),
  );
  // The figures follow only after the ads have synced, and the returned promise lasts until both
  // are done.
  if (isSynced) await syncInsights(true);
}
