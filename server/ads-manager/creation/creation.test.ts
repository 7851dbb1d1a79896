/*
 * Tests the creation steps mostly through the API of a fresh test company, with sample accounts in
 * place of real ones. They cover the arithmetic of an equal split, the replacement of repeated
 * drafts, the daily move within a pool, two refusals at the edge to outside services, and the
 * making of copy and PDF text. The pool test depends on its order: launch, pool, delivery issue, a
 * played day, then the rebalancing.
 */
import { expect, it } from 'vitest';
import { textPdf } from '#server/outside/text-pdf.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { writeCopy } from '../ai/copy-rules.ts';
import { playDay } from '../insights.ts';
import { paintIntoLibrary } from '../media/media-library.ts';
import { pdfText } from '../media/pdf-notes.ts';
import { accounts, agency, campaigns } from '../records.ts';
import { sampleAccount } from '../sample-campaign.ts';
import { rebalancePools } from './budget-pools.ts';
import { splitEqually } from './budget-split.ts';

const API = '/api/ads-manager';

/**
 * The account id doubles as the draft key, so two calls for one account are the same draft and
 * calls for two accounts are separate ones.
 */
function campaignOn(adAccountId: string, amount: number, creative = {}) {
  return {
    draftKey: adAccountId,
    campaign: { adAccountId, name: 'Ofa', objective: 'traffic', budget: { amount, currency: 'TZS', type: 'daily' } },
    adSet: { name: 'Tanzania', targeting: {} },
    ad: { name: 'Ofa', creative },
  };
}

// In the first row each share floors to 33,333 and the 1 left over goes to the first platform. In
// the second, 4,000 each is below the floor of 5,000, so the last platform is dropped. In the
// third even one platform alone stays below it, so none remains.
it.each([
  [100_000, [33_334, 33_333, 33_333]],
  [12_000, [6000, 6000]],
  [4000, []],
])('%i over three platforms is %o', (total, amounts) => {
  expect(splitEqually(total, ['meta', 'google', 'x']).shares.map(({ amount }) => amount)).toEqual(amounts);
});

it('a draft sent again replaces its campaign, and a refused one changes nothing', async () => {
  const { api, context } = await testCompany();
  const { adAccountId } = sampleAccount(context, 'meta');
  const { clientId } = agency.saveClient(context, { name: 'Kilimo Ltd' });
  // The picture is painted with the client in the query, so it belongs to that client and not to
  // the sample account.
  const foreign = paintIntoLibrary({ ...context, query: { clientId } }, 'ofa', 'landscape');
  const send = (amount: number, creative?: object) =>
    api.post(`${API}/campaigns`, campaignOn(adAccountId, amount, creative));
  await send(10_000);
  await send(20_000);
  // This refusal comes while the campaign is being drafted, and the next one from the media check
  // after it. Both happen once the earlier draft has been removed.
  await expect(send(9e9)).rejects.toMatchObject({ error: 'ads_budget_ceiling' });
  await expect(send(30_000, { mediaIds: [foreign.mediaId] })).rejects.toMatchObject({
    error: 'ads_client_scope_mismatch',
  });
  // One campaign with 20,000 shows both rules: the second draft replaced the first, and neither
  // refusal lost it.
  expect(campaigns.list(context)).toMatchObject([{ budgetTzs: 20_000 }]);
});

it('a pool moves a fifth once a day, away from what does not deliver', async () => {
  const { api, context } = await testCompany();
  const [paid, unpaid] = [sampleAccount(context, 'meta'), sampleAccount(context, 'google')];
  const campaignIds: string[] = [];
  for (const { adAccountId } of [paid, unpaid]) {
    const { campaignId } = await api.post<{ campaignId: string }>(`${API}/campaigns`, campaignOn(adAccountId, 50_000));
    // Only live campaigns count as pool members, so a draft would leave the pool with nothing to
    // move.
    await api.post(`${API}/campaigns/${campaignId}/launch`, {});
    campaignIds.push(campaignId);
  }
  const pool = { name: 'Ofa', objective: 'traffic', total: 100_000, budgetType: 'daily', currency: 'TZS' };
  await api.post(`${API}/budget/pools`, { ...pool, campaignIds, autoRebalance: true });
  // Set before the day is played, so that this campaign brings no clicks for its money and ranks
  // last.
  accounts.update(context, unpaid.adAccountId, { deliveryIssue: { text: 'Unpaid' } });
  playDay(context);
  rebalancePools(context);
  // The second call must change nothing. Without the daily key it would move a fifth of 40,000 and
  // end at 68,000 and 32,000.
  rebalancePools(context);
  // A fifth of 50,000 is 10,000, well within what the giver can lose before it reaches the floor.
  expect(campaigns.list(context).map(({ budgetTzs }) => budgetTzs)).toEqual([60_000, 40_000]);
});

it('AI needs a key, and an import takes no address of the user’s', async () => {
  const { api } = await testCompany();
  await expect(api.post(`${API}/ai/research-audience`, { brief: 'Taa' })).rejects.toMatchObject({
    status: 503,
    error: 'ads_ai_not_configured',
  });
  // A loopback address stands for any URL that the user types in: the import refuses it as invalid
  // input.
  await expect(api.post(`${API}/media/import`, { url: 'http://127.0.0.1/a.png' })).rejects.toMatchObject({
    status: 422,
  });
});

it('copy follows the brand brief, and a PDF gives its words', () => {
  const brand = { donts: ['cheap'], audience: 'students' };
  const [first] = writeCopy({ brief: 'Cheap solar lamps', businessName: 'Taa', language: 'en', brand });
  // The banned word is removed although the brief writes it with a capital, and the audience of
  // the brand becomes a sentence of its own.
  expect(first?.primaryText).toMatch(/^solar lamps\. Made for students\./);
  expect(pdfText(textPdf(['Solar lamps']))).toContain('Solar lamps');
});
