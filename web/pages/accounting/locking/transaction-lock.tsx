/*
 * Shows the date before which transactions are locked, and lets an administrator set or clear it.
 * Setting goes through the form, which asks for confirmation before it saves; clearing goes
 * through runRequest with its own confirmation. Both end in saveLock, where an empty date means
 * that there is no lock. Other members see the current lock and the reconciliations, without the
 * form or the clear button.
 */
import { Lock, LockOpen } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import type { TransactionLock } from '#contract/ledger/transaction-lock.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { accountingData } from '../accounting-api.ts';
import { Reconciliations } from './reconciliations.tsx';

// The server keeps the lock, so that it holds for every member and every device.
const lock = accountingData.resource('GET /accounting/transaction-lock');

/**
 * Date and reason are sent together on each save, so a caller has to supply both.
 */
const saveLock = (body: TransactionLock) => accountingData.call('PUT /accounting/transaction-lock', { body });

/**
 * A function rather than a constant, so the role is read from the current actor each time the
 * screen renders. It governs the form and the clear button alike.
 */
const maySetLock = () => isAdministrator(actor.value);

/**
 * The wording matters: transactions before the day are locked, not those on it. To close a year
 * that ends on 31 December, the date to enter is 1 January.
 */
async function setTransactionLock({ date, reason }: TransactionLock) {
  const day = formatDayFirst(date);
  const question = lang(
    `Lock all transactions before ${day}? This will prevent edits to those records.`,
    `Funga miamala yote ya kabla ya ${day}? Rekodi hizo hazitaweza kuhaririwa.`,
  );
  // Declining resolves to undefined and sends nothing. The reason is trimmed, so one made of
  // spaces is stored as empty.
  return (await vxConfirm(question)) ? saveLock({ date, reason: reason.trim() }) : undefined;
}

function clearTransactionLock() {
  return runRequest({
    confirm: lang(
      'Clear the transaction lock? Transactions will be editable again.',
      'Ondoa kufungwa kwa miamala? Itaweza kuhaririwa tena.',
    ),
    // There is no separate request for removal. Clearing is a save with an empty date, and the old
    // reason is emptied with it so that it does not outlive its lock.
    request: () => saveLock({ date: '', reason: '' }),
    success: lang('Transaction lock cleared.', 'Kufungwa kwa miamala kumeondolewa.'),
  });
}

function CurrentLock({ date, reason }: TransactionLock) {
  const day = formatDayFirst(date);
  // Filtering drops an empty reason before joining, so a lock without one reads "Locked before"
  // and the day, with no dangling dash.
  const lockedBefore = [lang(`Locked before ${day}`, `Imefungwa kabla ya ${day}`), reason].filter(Boolean).join(' — ');
  const clear = (
    <Button size="small" onClick={clearTransactionLock}>
      {lang('Clear Lock', 'Ondoa Kufungwa')}
    </Button>
  );
  // The date alone decides the tone, the icon, the text and the clear button, which is offered
  // only when there is a lock to clear.
  return (
    <Notice
      tone={date ? 'warning' : 'neutral'}
      icon={date ? Lock : LockOpen}
      title={lang('Current Lock Date', 'Tarehe ya Kufunga Iliyopo')}
      actions={date && maySetLock() && clear}
    >
      <span id="currentLockDate">{date ? lockedBefore : lang('No lock date set', 'Hakuna tarehe ya kufunga')}</span>
    </Notice>
  );
}

export function View() {
  // The hook runs for every member, though only administrators see the form, because hooks may not
  // be called conditionally. The fields start empty instead of repeating the lock in force, which
  // the notice above the form shows.
  const form = useForm({
    initial: { date: '', reason: '' },
    submit: setTransactionLock,
    onSaved() {
      toast(lang('Transaction lock date set.', 'Tarehe ya kufunga miamala imewekwa.'));
    },
  });

  return (
    <Screen
      id="tab-transaction-locking"
      narrow
      title={lang('Transaction Locking', 'Kufunga Miamala')}
      description={lang(
        'Lock transactions before a specific date to prevent edits to closed periods. Once locked, transactions cannot be modified.',
        'Funga miamala ya kabla ya tarehe fulani ili vipindi vilivyofungwa visihaririwe. Ikishafungwa, miamala haiwezi kubadilishwa.',
      )}
    >
      <Loaded resource={lock}>{(current) => <CurrentLock {...current} />}</Loaded>
      {maySetLock() && (
        <Card>
          <Form form={form} submitLabel={lang('Set Lock Date', 'Weka Tarehe ya Kufunga')}>
            <DateField
              id="lock_date"
              field={form.fields.date}
              label={lang('Lock All Transactions Before', 'Funga Miamala Yote Kabla ya')}
              required={lang('Please select a lock date.', 'Tafadhali chagua tarehe ya kufunga.')}
            />
            <TextField
              id="lock_reason"
              field={form.fields.reason}
              label={lang('Reason for Locking', 'Sababu ya Kufunga')}
              placeholder={lang('e.g. End of fiscal year 2025', 'mf. Mwisho wa mwaka 2025')}
            />
          </Form>
        </Card>
      )}
      <Reconciliations />
    </Screen>
  );
}
