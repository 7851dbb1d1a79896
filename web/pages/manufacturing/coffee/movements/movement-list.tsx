/*
 * Lists the stock movements with their figures, filters and printout, and offers each member the
 * step that is open to them. A movement goes from approval to weighing out and then weighing in,
 * and its status picks the one next step on its row. Weighing opens a form with the movement
 * already filled in, while reviewing, withdrawing and the trail come from a module that is loaded
 * when needed. The list, the cards and the steps all read the same register, so they change
 * together when it does.
 */
import { Printer } from 'lucide-preact';
import { isOpenMovement, type Movement } from '#contract/manufacturing/coffee/movement.ts';
import { PERMISSION } from '#contract/manufacturing/coffee/roles.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { printTable } from '../../reports/print-table.tsx';
import { kgText, plusSign } from '../frame/figures.ts';
import { tabName } from '../frame/tab-names.ts';
import { HEADS } from '../frame/terms.ts';
import { roles, seesPrices } from '../frame/works.ts';
import {
  goodsText,
  kgOrDash,
  movementHeads,
  movements,
  movementStatuses,
  register,
  routeText,
  shortfallOf,
  signedKg,
} from './movement-data.ts';

/**
 * Loaded at the first use, so the list opens without the code for the dialogs. Later calls get the
 * module already loaded.
 */
const steps = () => import('./movement-steps.tsx');

/**
 * forDialog may come back without the module, and then the click does nothing.
 */
const showTrail = async (movement: Movement) => (await forDialog(steps()))?.openTrail(movement);

/** The one step that this member can take next, if any. */
function nextStep(movement: Movement): Action | false | undefined {
  // The permissions arrive with the register. Until they do, can is undefined and no step is
  // offered.
  const can = register.data?.can;
  const named = { 'Movement ID': movement.movementId };
  // Each status leads to at most one step, and the id is handed to the form so that the member
  // needn't pick the movement again.
  if (movement.status === 'approved')
    return can?.dispatch && flowAction('coffee-movement-dispatch', lang('Weigh out', 'Pima kutoka'), named);
  if (movement.status === 'dispatched')
    return can?.receive && flowAction('coffee-movement-receipt', lang('Receive & re-weigh', 'Pokea & pima'), named);
  // The server tells who may decide. It knows nothing of a role that is only being viewed.
  const viewedMayDecide = !roles.viewed.value || roles.access.value.holds(PERMISSION.approve);
  // Three things must hold: the movement awaits approval, the server lets this member approve, and
  // a role being viewed also has the approval permission. An approver who views a role without
  // that permission therefore sees no review button.
  const mayDecide = movement.status === 'pending_approval' && can?.approve && viewedMayDecide;
  return mayDecide && { label: HEADS.review(), run: async () => (await forDialog(steps()))?.reviewMovement(movement) };
}

function actionsOf(movement: Movement) {
  // Only the member who made the request can withdraw it, and only before approval or after it was
  // returned. Once it is approved, the choice disappears.
  const mayWithdraw =
    movement.requestedByUserId === actingUserId() && ['pending_approval', 'returned'].includes(movement.status);
  // A step that isn't open stays in the list as false or undefined. The trail has no condition, so
  // a row has at least that one action.
  return [
    nextStep(movement),
    mayWithdraw && { label: lang('Withdraw', 'Ondoa'), run: async () => (await steps()).withdrawMovement(movement) },
    { label: lang('Trail', 'Historia'), run: () => showTrail(movement) },
  ];
}

/**
 * Says who the movement is waiting for, as the small text under its status.
 */
function waitingFor(movement: Movement): string | undefined {
  const notes: Partial<Record<string, string>> = {
    pending_approval: lang('Waiting for an approver', 'Inasubiri mwenye idhini'),
    approved: lang('Waiting for weigh-out', 'Inasubiri kupimwa kutoka'),
    dispatched: lang('Waiting for weigh-in', 'Inasubiri kupimwa kuingia'),
  };
  // A member who can take the next step sees the button instead of a note. Statuses with no entry,
  // such as received or rejected, give undefined.
  return nextStep(movement) ? undefined : notes[movement.status];
}

function varianceText({ varianceKg, variancePct, varianceValueTzs, varianceFlagged }: Movement): string {
  // There is no variance to show before it is a number, and an empty text keeps the cell blank. A
  // variance of exactly 0 is still written out.
  if (typeof varianceKg !== 'number') return '';
  // The money value shows only to members who may see prices, and is left out when it is zero or
  // missing.
  const value = seesPrices() && varianceValueTzs ? moneyText(varianceValueTzs) : '';
  return (
    dotted(`${signedKg(varianceKg)} (${plusSign(varianceKg)}${variancePct}%)`, value) + (varianceFlagged ? ' ⚠' : '')
  );
}

/**
 * The rows come from the list's own menu action. The cells follow the order of the headers one by
 * one, nine of each, so a column must be added in both places.
 */
function printMovements(rows: readonly Movement[]): void {
  if (rows.length === 0) return toast(lang('Nothing to print for this filter.', 'Hakuna cha kuchapisha.'), 'error');
  // The headings are shared with the list, but the variance is printed as kilograms only, without
  // the percentage or the money value. Paper thus carries no prices, whoever prints it.
  const { title, reference, goods, route, requested, variance } = movementHeads();
  printTable(title, {
    headers: [
      reference,
      WORDS.date(),
      goods,
      route,
      requested,
      lang('Out', 'Iliyotoka'),
      lang('In', 'Iliyoingia'),
      variance,
      WORDS.status(),
    ],
    rows: rows.map((movement) => [
      movement.movementRef,
      formatCalendarDate(movement.requestedAt),
      goodsText(movement),
      routeText(movement),
      ...[movement.requestedKg, movement.dispatchedKg, movement.receivedKg].map(kgOrDash),
      signedKg(movement.varianceKg),
      movementStatuses.label(movement.status),
    ]),
  });
}

/**
 * Takes the whole register and not the filtered rows, so the cards keep their figures while the
 * member filters the list.
 */
function MovementFigures({ all }: { all: readonly Movement[] }) {
  const inStatus = (status: string) => all.filter((movement) => movement.status === status);
  const waiting = inStatus('pending_approval').length;
  // Adds up the weights taken at departure for movements that haven't been weighed in yet.
  const onTheRoad = sumBy(inStatus('dispatched'), ({ dispatchedKg }) => dispatchedKg);
  // Surpluses don't make up for losses: variances of -12 and +5 kg give 12 short, not 7. All
  // movements count here, flagged or not, so the card can show kilograms short beside a count of
  // zero.
  const short = sumBy(all, shortfallOf);
  return (
    <KpiStrip>
      <KpiCard
        tone="warning"
        label={lang('Awaiting Approval', 'Zinasubiri Idhini')}
        value={waiting}
        caption={
          waiting > 0
            ? lang('Nothing may leave until these are decided', 'Hakuna kinachoondoka hadi ziamuliwe')
            : lang('Nothing waiting', 'Hakuna linalosubiri')
        }
      />
      <KpiCard
        tone="info"
        label={lang('Approved — Not Dispatched', 'Zimeidhinishwa — Hazijaondoka')}
        value={inStatus('approved').length}
        caption={lang('Ready to weigh out', 'Tayari kupimwa')}
      />
      <KpiCard
        tone="highlight"
        label={lang('In Transit', 'Njiani')}
        value={inStatus('dispatched').length}
        caption={
          onTheRoad > 0
            ? `${kgText(onTheRoad)} ${lang('on the road', 'njiani')}`
            : lang('Nothing on the road', 'Hakuna njiani')
        }
      />
      <KpiCard
        tone="danger"
        label={lang('Flagged Variances', 'Tofauti Zilizoripotiwa')}
        value={all.filter(({ varianceFlagged }) => varianceFlagged).length}
        caption={
          short > 0
            ? `${kgText(short)} ${lang('short across all movements', 'pungufu kwenye uhamishaji wote')}`
            : lang('All within tolerance', 'Zote ndani ya kiwango')
        }
      />
    </KpiStrip>
  );
}

export function View() {
  useFresh(register);
  const heads = movementHeads();
  return (
    <Screen
      title={tabName('coffee-movements')}
      mainAction={flowAction('coffee-movement-request', lang('Request movement', 'Omba uhamishaji'))}
    >
      {movements.data && <MovementFigures all={movements.data} />}
      <RecordList<Movement>
        source={movements}
        rowKey={({ movementId }) => movementId}
        empty={lang('No coffee has been moved between sites yet.', 'Bado hakuna kahawa iliyohamishwa kati ya maeneo.')}
        filters={[
          {
            label: WORDS.status(),
            all: lang('All movements', 'Uhamishaji wote'),
            options: [{ value: 'open', label: lang('Still Open', 'Bado Zinaendelea') }, ...movementStatuses.options()],
            // "open" is an extra choice that covers several statuses through isOpenMovement. Any
            // other choice must equal the status, so no real status may be called "open".
            matches: (movement, choice) => (choice === 'open' ? isOpenMovement(movement) : movement.status === choice),
          },
        ]}
        moreActions={(rows) => [{ label: WORDS.print(), icon: Printer, run: () => printMovements(rows) }]}
        onRowClick={showTrail}
        rowActions={actionsOf}
        columns={[
          textColumn(heads.reference, ({ movementRef }) => movementRef, {
            strong: true,
            nowrap: true,
            detail: ({ requestedAt }) => formatCalendarDate(requestedAt),
          }),
          textColumn(heads.goods, goodsText, { detail: routeText, phone: 'wide' }),
          textColumn(heads.requested, ({ requestedKg }) => kgText(requestedKg), { align: 'end', nowrap: true }),
          textColumn(lang('Out', 'Iliyotoka'), ({ dispatchedKg }) => kgOrDash(dispatchedKg), {
            align: 'end',
            nowrap: true,
          }),
          textColumn(lang('In', 'Iliyoingia'), ({ receivedKg }) => kgOrDash(receivedKg), {
            align: 'end',
            nowrap: true,
          }),
          textColumn(heads.variance, varianceText, {
            phone: 'wide',
            // A flagged variance is shown as danger, and one of exactly 0 gets no tone. Anything
            // else is neutral, including a missing variance, whose text is blank.
            tone: (one) => (one.varianceFlagged ? 'danger' : one.varianceKg !== 0 && 'neutral'),
          }),
          badgeColumn(WORDS.status(), ({ status }) => movementStatuses.look(status), { detail: waitingFor }),
        ]}
      />
    </Screen>
  );
}
