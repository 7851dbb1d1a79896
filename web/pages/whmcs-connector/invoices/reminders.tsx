import { signal } from '@preact/signals';
import type { Id } from '#contract/hosting/billing.ts';
import type { UnpaidInvoice } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { saveOnce } from '#core/saves/save.ts';
import { humanizeApiError } from '#features/hosting-billing/api-error.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { connector } from '../frame/connector.ts';

const AT_ONCE = 3;

interface Mark {
  state: 'sending' | 'sent' | 'failed';
  reason?: string;
}

const job = signal<{ total: number; state: 'running' | 'stopping' | 'ended' }>();
export const reminderMarks = signal<ReadonlyMap<Id, Mark>>(new Map());

/** True when the customer was reminded. */
async function remind({ whmcsInvoiceId }: UnpaidInvoice, includeSms: boolean): Promise<boolean> {
  const mark = (outcome: Mark) => (reminderMarks.value = new Map(reminderMarks.value).set(whmcsInvoiceId, outcome));
  mark({ state: 'sending' });
  const result = await saveOnce(() =>
    connector.call('POST /whmcs-connector/invoices/remind', { body: { whmcsInvoiceId, includeSms }, sends: true }),
  );
  mark(result.ok ? { state: 'sent' } : { state: 'failed', reason: humanizeApiError(result) });
  return result.ok;
}

function confirmReminders(count: number, includeSms: boolean) {
  const sms = includeSms ? lang(' and SMS (where a phone number is on file)', ' na SMS (pale namba ya simu ipo)') : '';
  const message = lang(
    `Each selected customer gets a Vexla-branded reminder by email${sms}.\n\nThe automated cron-driven reminder schedule is unaffected.`,
    `Kila mteja aliyechaguliwa atapata kikumbusho kwa barua pepe${sms}.\n\nRatiba ya vikumbusho vya kiotomatiki haiathiriki.`,
  );
  const credits = includeSms ? lang('\n\nEach SMS takes SMS credits.', '\n\nKila SMS inatumia salio la SMS.') : '';
  return vxConfirm(message + credits, {
    title: lang(`Send ${counted(count, 'reminder')}?`, `Tuma vikumbusho ${count}?`),
    okText: lang('Send reminders', 'Tuma vikumbusho'),
  });
}

/** Only who was not reminded stays ticked, so that a repeat reminds nobody twice. */
export async function sendReminders(
  invoices: UnpaidInvoice[],
  includeSms: boolean,
  untick: (reminded: UnpaidInvoice[]) => void,
): Promise<void> {
  const total = invoices.length;
  if ((job.value && job.value.state !== 'ended') || !(await confirmReminders(total, includeSms))) return;
  reminderMarks.value = new Map();
  job.value = { total, state: 'running' };
  const waiting = [...invoices];

  async function work(): Promise<void> {
    const invoice = job.value?.state === 'running' && waiting.shift();
    if (!invoice) return;
    if (await remind(invoice, includeSms)) untick([invoice]);
    await work();
  }

  await Promise.all(Array.from({ length: AT_ONCE }, work));
  job.value = { total, state: 'ended' };
}

const countOf = (wanted: Mark['state']) =>
  [...reminderMarks.value.values()].filter((mark) => mark.state === wanted).length;

export function ReminderProgress() {
  if (!job.value) return null;
  const { total, state } = job.value;
  const [sent, failed] = [countOf('sent'), countOf('failed')];
  const done = sent + failed;
  const counts = dotted(
    done > 0 && `✓ ${sent} ${lang('sent', 'vimetumwa')}`,
    failed > 0 && `✗ ${failed} ${lang('failed', 'vimeshindwa')}`,
    `${total - done} ${lang('pending', 'vinasubiri')}`,
    `${done}/${total}`,
  );
  const button =
    state === 'ended' ? (
      <Button size="small" onClick={() => (job.value = undefined)}>
        {WORDS.close()}
      </Button>
    ) : (
      <Button
        size="small"
        busy={state === 'stopping'}
        busyLabel={lang('Cancelling…', 'Inaghairi…')}
        onClick={() => (job.value = { total, state: 'stopping' })}
      >
        {WORDS.cancel()}
      </Button>
    );
  return (
    <Card id="unpaidProgress" title={lang('Reminders', 'Vikumbusho')} actions={button}>
      <Progress
        label={lang('Progress', 'Maendeleo')}
        value={done}
        max={total}
        tone={failed === total ? 'danger' : 'accent'}
      />
      <Text size="small" tone="neutral">
        {counts}
      </Text>
    </Card>
  );
}
