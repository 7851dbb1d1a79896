/*
 * Holds the dialogs that add, edit, list and pay casual workers. The add and edit forms share
 * their fields and pass their values through storedFields, so both store the same shape. Adding
 * and editing also involve the server's copy of the worker, through the worker sync module. The
 * pay dialog only collects and checks a payment, and payKibarua carries it out once the dialog has
 * closed. The list inside the add dialog opens the pay and edit dialogs in turn.
 */
import { DAY_RATE, type Kibarua, live } from '#contract/farming/manage/farm-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { may, mayPay, payLabel } from '../../oversight/rights.ts';
import { addRecords, farmBlob, findRecord, newRecordId } from '../../store/farm-store.ts';
import { editAction } from '../actions.ts';
import { PaymentMethodField } from '../fields.tsx';
import { dayRateText, FARM_WORDS } from '../terms.ts';
import { DeleteButton } from '../trash/delete-button.tsx';
import { moveToTrash } from '../trash/trash-actions.ts';
import { type KibaruaPayment, payKibarua } from './pay-kibarua.ts';
import { changeKibarua, createServerWorker } from './worker-sync.ts';

interface Values {
  name: string;
  phone: string;
  /**
   * Null while the field is empty. It is turned into a number by storedFields.
   */
  dailyRate: number | null;
}

const notFound = () => lang('Kibarua not found.', 'Kibarua hakupatikana.');

/**
 * Turns form values into what is stored: texts lose their outer spaces, and a rate that is empty
 * or 0 becomes DAY_RATE.
 */
function storedFields({ name, phone, dailyRate }: Values) {
  return { name: name.trim(), phone: phone.trim(), dailyRate: dailyRate || DAY_RATE };
}

function KibaruaFields({ fields }: { fields: Fields<Values> }) {
  return (
    <>
      <TextField label={WORDS.name()} placeholder={lang('Full name', 'Jina kamili')} required field={fields.name} />
      <TextField label={WORDS.phone()} type="tel" placeholder="+255..." field={fields.phone} />
      <MoneyField
        label={lang('Daily rate (TSh)', 'Malipo ya siku (TSh)')}
        placeholder="8000"
        nullable
        field={fields.dailyRate}
      />
    </>
  );
}

function VibaruaList() {
  // Workers in the trash are left out here, although findRecord can still find them.
  const vibarua = live(farmBlob().vibarua);
  const actionsOf = ({ id }: Kibarua) => [
    { label: payLabel(), run: () => void openPayKibaruaDialog(id) },
    editAction(() => void openEditKibaruaDialog(id)),
    { label: WORDS.dashboard(), run: () => openDashboard('kibarua', id) },
  ];
  return (
    <Card title="Vibarua" class="is-wide" flush>
      {vibarua.length === 0 && (
        <EmptyState compact>
          {lang(
            'No vibarua added yet. Add your first temp worker above.',
            'Bado hakuna vibarua. Ongeza kibarua wako wa kwanza hapo juu.',
          )}
        </EmptyState>
      )}
      <ItemList>
        {vibarua.map((kibarua) => (
          <Item
            key={kibarua.id}
            title={kibarua.name}
            detail={dotted(kibarua.phone || '—', dayRateText(kibarua))}
            trailing={<ActionButtons inline={1} actions={actionsOf(kibarua)} />}
          />
        ))}
      </ItemList>
    </Card>
  );
}

/**
 * Resolves to the added worker, which the worker picker needs to select them at once, or to
 * undefined when the form ends without adding one. The name fills the field in advance, and
 * withList puts the present workers below the form.
 */
export function openAddKibaruaDialog(name = '', { withList = false } = {}): Promise<Kibarua | undefined> {
  const initial: Values = { name, phone: '', dailyRate: null };
  return openFormDialog({
    title: lang('Add Kibarua', 'Ongeza Kibarua'),
    initial,
    body: ({ fields }) => (
      <>
        <KibaruaFields fields={fields} />
        {withList && <VibaruaList />}
      </>
    ),
    async submit(values) {
      const fields = storedFields(values);
      // The server is asked first, so that its id can serve as the local id as well. If it gives
      // none, the worker is still added under a new local id with no backendWorkerId, and a later
      // sync can make the link.
      const backendWorkerId = await createServerWorker(fields);
      const kibarua: Kibarua = { id: backendWorkerId ?? newRecordId('vib'), backendWorkerId, ...fields };
      addRecords('vibarua', kibarua);
      return succeed(kibarua);
    },
    success: (added) => lang(`Kibarua "${added.name}" added.`, `Kibarua "${added.name}" ameongezwa.`),
  });
}

export const openVibaruaDialog = () => openAddKibaruaDialog('', { withList: true });

export function openEditKibaruaDialog(id: string): unknown {
  const stored = findRecord('vibarua', id);
  if (!stored) return toast(notFound(), 'error');
  // A missing or zero rate is shown as DAY_RATE, which is also what storedFields would make of it,
  // so opening and saving the form does not count as a change of rate.
  const initial: Values = { name: stored.name, phone: stored.phone ?? '', dailyRate: stored.dailyRate || DAY_RATE };
  return openFormDialog({
    title: lang('Edit Kibarua', 'Hariri Kibarua'),
    initial,
    body: (form) => (
      <>
        <KibaruaFields fields={form.fields} />
        {may('worker.delete') && (
          <DeleteButton form={form} remove={() => moveToTrash('vibarua', id)}>
            {lang('Delete kibarua', 'Futa kibarua')}
          </DeleteButton>
        )}
      </>
    ),
    async submit(values) {
      // Both sides go through storedFields before they are compared, so only real differences are
      // sent. A name changed from "Asha" to "Asha " is trimmed back to "Asha" and yields no
      // change.
      const saved = await changeKibarua(id, changedFields(storedFields(initial), storedFields(values)));
      // The record can vanish while the dialog is open or the server is answering. The save would
      // then have had nothing to change here, so the form reports that instead of success.
      return saved.ok && !findRecord('vibarua', id) ? notFound() : saved;
    },
    success: lang('Kibarua saved.', 'Kibarua amehifadhiwa.'),
  });
}

interface PayValues {
  vibaruaId: string;
  daysWorked: number | null;
  amount: number | null;
  paidBy: string;
}

/**
 * Without an id the first live worker is chosen in advance, and with no workers at all the choice
 * is empty. An empty choice finds no record on submit, so nothing is paid.
 */
export async function openPayKibaruaDialog(id?: string): Promise<void> {
  const vibarua = live(farmBlob().vibarua);
  // Days and amount are separate entries, and the amount is not calculated from the days. For 3
  // days at a rate of 8000 the user types 24000.
  const initial: PayValues = { vibaruaId: id ?? vibarua[0]?.id ?? '', daysWorked: null, amount: null, paidBy: '' };
  const payment = await openFormDialog<PayValues, KibaruaPayment>({
    title: lang('Pay Kibarua', 'Lipa Kibarua'),
    submitLabel: payLabel(),
    initial,
    body: ({ fields }) => (
      <>
        <SelectField<string>
          label={FARM_WORDS.worker()}
          options={vibarua.map((kibarua) => ({
            value: kibarua.id,
            label: `${kibarua.name} (${dayRateText(kibarua)})`,
          }))}
          required
          wide
          field={fields.vibaruaId}
        />
        <NumberField
          label={lang('Days worked', 'Siku za kazi')}
          placeholder="3"
          nullable
          min={0}
          field={fields.daysWorked}
        />
        <MoneyField
          label={lang('Amount (TSh)', 'Kiasi (TSh)')}
          placeholder="24000"
          nullable
          min={1}
          required
          field={fields.amount}
        />
        <PaymentMethodField field={fields.paidBy} />
      </>
    ),
    // Stores nothing itself. It turns the choice into a full payment or returns a text that
    // explains the refusal.
    submit({ vibaruaId, daysWorked, amount, paidBy }) {
      const kibarua = findRecord('vibarua', vibaruaId);
      // Either right is enough to go on: payKibarua later pays or asks for approval, depending on
      // mayPay.
      if (!mayPay() && !may('payment.request')) {
        return lang('You do not have permission to request payment.', 'Huna ruhusa ya kuomba malipo.');
      }
      return kibarua ? succeed({ kibarua, days: daysWorked ?? 0, amount: amount ?? 0, paidBy }) : notFound();
    },
  });
  // A dialog that was dismissed gives no payment, so this step is skipped.
  if (payment) await payKibarua(payment);
}
