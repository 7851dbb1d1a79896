/*
 * The badge, switch, budget editor and delete button that the pages and rows of a campaign share.
 * Each gets the record from outside and sends changes through the campaign actions; what is kept
 * here is short-lived, such as an amount being typed or a delete button that is armed. The record
 * itself is never changed, so a new state shows once the record is read again, or before that
 * through a value held locally.
 */
import { useSignal } from '@preact/signals';
import { Trash2 } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { platformLabel } from '#contract/ads-manager/account.ts';
import { type Budgeted, isLive, statusKey } from '#contract/ads-manager/campaign.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { budgetText } from '../frame/ads-money.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { useChosen } from '../frame/use-chosen.ts';
import { deleteEntity, type EntityKind, setBudget, setStatus } from './campaign-actions.ts';
import { deliveryStates } from './campaign-columns.tsx';
import { canSwitch, stateUnder } from './campaign-rules.ts';
import './entity-controls.css';

/**
 * Five seconds in which the second tap counts.
 */
const ARMED_MS = 5000;

/**
 * Shows the state that applies under the parents. A live ad set in a paused campaign gets the
 * paused badge with the reason as its title; a paused ad set keeps its own state and gets no
 * title.
 */
export function StateBadge({ status, parents }: { status: string; parents: string[] }) {
  const { state, isOffAbove } = stateUnder(status, ...parents);
  const { label, tone } = deliveryStates.look(state);
  const why = lang(
    'On, but the campaign or ad set above it is off',
    'Imewashwa, lakini kampeni au seti iliyo juu yake imezimwa',
  );
  return (
    <Badge tone={tone} title={isOffAbove ? why : undefined}>
      {label}
    </Badge>
  );
}

interface EntityProps {
  kind: EntityKind;
  id: string;
  record: { name: string; status: string; externalId?: string };
}

export function StatusSwitch({ kind, id, record }: EntityProps) {
  // The hook runs before the early return, because hooks must be called in the same order on every
  // render, also when a record stops being switchable.
  const binding = useChosen(record, isLive(record), (isOn) => setStatus(kind, id, isOn));
  if (!canSwitch(record)) return null;
  return <SwitchField aria-label={lang(`Run ${record.name}`, `Endesha ${record.name}`)} {...binding} />;
}

/**
 * Shows the budget as text until Change is pressed, then as a field. An undefined typed amount
 * means closed, so 0 still counts as open.
 */
export function BudgetRow({
  kind,
  id,
  record,
  currency,
}: {
  kind: 'campaigns' | 'adsets';
  id: string;
  record: Budgeted;
  currency: string;
}) {
  const typed = useSignal<number>();
  const saved = useSignal<number>();
  const input = useRef<HTMLInputElement>(null);
  // Shown until the record itself has been read again.
  useEffect(() => void (saved.value = undefined), [record]);
  async function save(budgetTzs: number) {
    // Written as a negation so that NaN is refused along with 0 and negative amounts.
    if (!(budgetTzs > 0)) return toast(ADS_WORDS.budgetNeeded(), 'error');
    // After a failed save the field stays open with the typed amount in it.
    if (!(await setBudget(kind, id, budgetTzs))) return;
    saved.value = budgetTzs;
    typed.value = undefined;
  }
  // After saving 30,000 over 20,000 this is 30,000 at once, although the record still says 20,000.
  const current = saved.value ?? record.budgetTzs ?? 0;
  const amount = typed.value;
  const isOpen = amount !== undefined;
  // Depends on being open and not on the amount; otherwise every keystroke would select the text
  // again and the next one would replace it.
  useEffect(() => {
    input.current?.focus();
    input.current?.select();
  }, [isOpen]);
  return amount === undefined ? (
    <Row class="ads-budget">
      {budgetText({ ...record, budgetTzs: current }, currency)}
      <Button variant="link" onClick={() => (typed.value = current)}>
        {lang('Change', 'Badilisha')}
      </Button>
    </Row>
  ) : (
    <Row wrap={false}>
      <NumberField
        id="axBudgetEdit"
        aria-label={lang('Budget', 'Bajeti')}
        inputRef={input}
        prefix={currency}
        value={amount}
        onChange={(value: number) => (typed.value = value)}
      />
      <Button size="small" onClick={() => save(amount)}>
        {WORDS.save()}
      </Button>
    </Row>
  );
}

/** Two taps in place of a question. The first says whether the platform loses it too. */
export function DeleteButton({
  kind,
  id,
  record,
  platform,
  onDeleted,
}: EntityProps & { platform: string; onDeleted: () => void }) {
  const isArmed = useSignal(false);
  // Each change of state clears the old timer, so a button that is armed again gets its full time.
  useEffect(() => {
    const timer = setTimeout(() => (isArmed.value = false), ARMED_MS);
    return () => clearTimeout(timer);
  }, [isArmed.value]);

  async function press() {
    // The state flips before it is tested: the first tap turns it to true and stops there, the
    // second turns it back to false and deletes.
    isArmed.value = !isArmed.value;
    if (!isArmed.value && (await deleteEntity(kind, id))) onDeleted();
  }
  const name = platformLabel(platform);
  // A draft without an external id gets the plain wording; anything else is announced as deleted
  // on the platform too.
  const [plain, armed] =
    statusKey(record.status) === 'draft' && !record.externalId
      ? [lang('Delete draft', 'Futa rasimu'), lang('Tap again to delete', 'Gusa tena kufuta')]
      : [WORDS.delete(), lang(`Tap again: deleted on ${name} too`, `Gusa tena: itafutwa ${name} pia`)];
  return (
    <Button
      variant={isArmed.value ? 'danger' : 'ghost'}
      icon={Trash2}
      busyLabel={lang('Deleting…', 'Inafuta…')}
      onClick={() => (isArmed.value ? press() : void press())}
    >
      {isArmed.value ? armed : plain}
    </Button>
  );
}
