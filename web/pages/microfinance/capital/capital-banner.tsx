/*
 * Warns that the books lack working capital and, for those allowed to record it, opens the form to
 * add it. The status comes from one background resource shared by all uses of the banner and tied
 * to the accounting path. The same status decides whether the banner shows, which message it
 * carries and what the form starts with.
 */
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { follow } from '#core/requests/changes.ts';
import { createBackgroundResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mfCan } from '../access.ts';
import { lendingData } from '../lending-data.ts';

const capitalStatus = follow(
  createBackgroundResource(() => lendingData.call('GET /mf/accounting/capital-status')),
  '/mf/accounting',
);

/** A failed read warns of nothing. */
export function CapitalBanner() {
  const status = capitalStatus.data;
  // Covers a status that has not arrived as well as one that needs no capital; in both cases
  // nothing is drawn.
  if (!status?.needsCapital) return null;

  const shortfall = formatMoney(status.totalShortfall);
  const mayRecord = mfCan('record_capital');
  // The form gets the status the banner was drawn from, so its suggested amounts agree with the
  // warning. The optional call allows for forDialog giving back nothing, in which case no form
  // opens.
  const openForm = async () => void (await forDialog(import('./capital-form.tsx')))?.openWorkingCapitalForm(status);
  // Some recorded capital, say 500,000 with a shortfall of 200,000, gives the message that names
  // the 200,000. With none recorded the text says so and leaves the amount out. Without the
  // permission the button gives way to a line on whom to ask.
  return (
    <Notice
      id="mf-capital-banner"
      tone="warning"
      actions={mayRecord && <Button onClick={openForm}>{lang('Add working capital', 'Ongeza mtaji')}</Button>}
    >
      {status.capitalRecorded > 0
        ? lang(
            `Recorded capital is not enough: cash accounts are ${shortfall} below zero. Add capital so the books balance.`,
            `Mtaji uliorekodiwa hautoshi: akaunti za fedha ziko hasi kwa ${shortfall}. Ongeza mtaji ili vitabu vilingane.`,
          )
        : lang(
            'Books incomplete: loans were paid out but the working capital that funded them was never recorded. Add it so the books balance.',
            'Vitabu havijakamilika: mikopo imetolewa bila mtaji wa kuanzia kurekodiwa. Ongeza mtaji ulionao ili hesabu zilingane.',
          )}{' '}
      {!mayRecord && lang('Ask a director or accountant to record it.', 'Mwombe mkurugenzi au mhasibu aurekodi.')}
    </Notice>
  );
}
