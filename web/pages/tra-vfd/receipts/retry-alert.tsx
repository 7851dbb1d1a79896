/*
 * Warns that receipts failed to reach TRA and offers to retry them all at once. The ids come from
 * the shared receipt overview, and the button passes on the same list that was counted, so the
 * number shown is the number sent.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { receiptOverview } from './receipt-data.ts';
import { retryAllFailed } from './resubmit.ts';

export function RetryAlert() {
  // Until the overview has data the queue counts as empty, and no notice appears.
  const queue = receiptOverview.data?.failed ?? [];
  const count = queue.length;
  if (count === 0) return null;

  const retry = (
    <Button size="small" onClick={() => retryAllFailed(queue)}>
      {lang('Retry now →', 'Jaribu tena sasa →')}
    </Button>
  );
  return (
    <Notice tone="warning" actions={retry}>
      <span id="retryAlertBody">
        <strong>{lang(counted(count, 'fiscal receipt'), `Risiti ${count} ${count === 1 ? 'ya' : 'za'} kodi`)}</strong>
        {count === 1
          ? lang(' failed to sync with TRA and is queued for retry.', ' haikufika TRA na inasubiri kujaribiwa tena.')
          : lang(
              ' failed to sync with TRA and are queued for retry.',
              ' hazikufika TRA na zinasubiri kujaribiwa tena.',
            )}
      </span>
    </Notice>
  );
}
