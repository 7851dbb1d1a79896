/*
 * Moves a deal to another stage on the server, then brings the shared list into line. The board
 * and the deal drawer both use it.
 */
import type { Deal } from '#contract/crm/pipeline-requests.ts';
import { lang } from '#core/language.ts';
import { crmData } from '#features/crm-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { refusedAs } from '../crm-words.ts';
import { deals, dealStages } from '../records.ts';

export async function moveDeal({ id }: Deal, stage: string): Promise<void> {
  // The same object is sent and later laid over the deal in memory, so both stage fields change
  // together.
  const body = { stage, pipelineStage: stage };
  // Awaited first, so the list is changed only after success; a failure marks it for reading
  // again.
  const isMoved = await runRequest({
    request: () => crmData.call('PUT /crm/opportunities/:id', { params: { id }, body, bare: true }),
    success: lang(`Moved to ${stage.replaceAll('_', ' ')}`, `Umehamishiwa: ${dealStages.label(stage)}`),
    failure: refusedAs(lang('Failed to update stage', 'Imeshindwa kubadilisha hatua')),
  });
  // Or the card would jump back until the list has been read again.
  if (isMoved) deals.update((all) => all.map((deal) => (deal.id === id ? { ...deal, ...body } : deal)));
  else deals.invalidate();
}
