/*
 * Gathers what needs attention into one card of at most ten lines. `AttentionCard` first waits for
 * the records behind the mode's own alerts, then `AttentionLines` shows those and adds the shared
 * ones once their records are loaded. The shared part is skipped when the own alerts fill the card
 * or when `only` is set. Both parts are made of the same record lines, which is how repeats are
 * recognised.
 */
import { isOpenDefect, isOpenMaintenance, isUnfinished } from '#contract/fleet/fleet-rules.ts';
import { firstTextIn, recordId, type RecordOf, type RecordType } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { LoadFailure } from '#ui/feedback/loaded.tsx';
import { isLateRental } from '../rental/rental-figures.ts';
import { label } from './display.ts';
import { DOCUMENT_RISK_NEEDS, documentRisk } from './document-risk.ts';
import { type RecordLine, RecordLines } from './panels.tsx';
import { fromRecords, rowsOf, vehiclePlate } from './records.ts';
import { WithRecords } from './register-list.tsx';
import { useAfterFirstReads } from './use-after-first-reads.ts';

/**
 * Serves as the cut-off for the list and as the test of whether the shared records are worth
 * reading.
 */
const MOST_LINES = 10;
/**
 * Has to cover each type that `sharedAttention` reads. `rental_booking`, for late returns, and
 * `vehicle`, for plates, come in through `DOCUMENT_RISK_NEEDS`; a new source below needs its type
 * here.
 */
const SHARED_NEEDS = [...DOCUMENT_RISK_NEEDS, 'maintenance', 'work_order', 'vehicle_defect', 'fleet_incident'] as const;

/** The records of a type that pass a test, each as a line. */
export function linesOf<Type extends RecordType>(
  type: Type,
  passes: (record: RecordOf<Type>) => boolean,
  text: (record: RecordOf<Type>) => string,
): RecordLine[] {
  return rowsOf(type)
    .filter(passes)
    .map((record) => ({ type, id: recordId(record, type), text: text(record) }));
}

export const overdueReturns = () =>
  linesOf(
    'rental_booking',
    isLateRental,
    (booking) =>
      `${lang('Return due', 'Linapaswa kurudishwa')} - ${firstTextIn(booking, 'customerName', 'bookingNumber')}`,
  );

/** What every mode is told of, after its own alerts. */
function sharedAttention(): RecordLine[] {
  // The order is a ranking, because the cut-off drops lines from the end: with seven own alerts,
  // only the first three new ones from here fit. An incident without a status counts as open,
  // while one without a severity is left out.
  return [
    ...documentRisk().items,
    ...overdueReturns(),
    ...linesOf('maintenance', isOpenMaintenance, ({ issue }) => `${label('maintenance')} - ${issue}`),
    ...linesOf(
      'work_order',
      isUnfinished,
      (order) => `${label('work_order')} - ${order.workOrderNumber || order.title || vehiclePlate(order.vehicleId)}`,
    ),
    ...linesOf(
      'vehicle_defect',
      isOpenDefect,
      (defect) =>
        `${defect.blocksVehicle ? lang('Blocking defect', 'Kasoro inayozuia') : lang('Defect', 'Kasoro')} - ${defect.title || vehiclePlate(defect.vehicleId)}`,
    ),
    ...linesOf(
      'fleet_incident',
      ({ severity = '', status = 'open' }) =>
        /major|critical/.test(severity) && ['open', 'reported', 'investigating'].includes(status),
      (incident) =>
        `${lang('Incident', 'Tukio')} - ${label(incident.incidentType || incident.severity)} - ${vehiclePlate(incident.vehicleId)}`,
    ),
  ];
}

/**
 * The value `true` is a mere signal that the records are there; the lines are worked out from them
 * during the render. It is created once for the module, so the cards share one read.
 */
const sharedRecords = fromRecords(SHARED_NEEDS, () => true);

/** The mode's own alerts show at once. The other records are read after the page's figures, if there is room for them. */
function AttentionLines({ own }: { own: RecordLine[] }) {
  // The hook stands first so that it runs on each render. After the `&&` it would be skipped
  // whenever the card is full, which breaks the fixed order of hooks.
  const mayRead = useAfterFirstReads() && own.length < MOST_LINES;
  const shared = mayRead ? sharedRecords.state.value : undefined;
  if (own.length >= MOST_LINES) return <RecordLines lines={own} most={MOST_LINES} />;
  if (shared?.status === 'loaded') {
    // Id and text must both match for a line to be dropped. A late booking listed by the mode and
    // again here shows once, but two different complaints about one record both stay.
    const isNew = ({ id, text }: RecordLine) => !own.some((line) => line.id === id && line.text === text);
    return <RecordLines lines={[...own, ...sharedAttention().filter(isNew)]} most={MOST_LINES} />;
  }
  // Own alerts need no cut-off here, since a full card has returned already.
  return (
    <>
      {own.length > 0 && <RecordLines lines={own} />}
      {shared?.status === 'failed' ? (
        <LoadFailure failure={shared.failure} onRetry={() => sharedRecords.reload()} />
      ) : (
        <p class="muted" role="status">
          {lang('Looking through the other records…', 'Inapitia rekodi nyingine…')}
        </p>
      )}
    </>
  );
}

interface AttentionProps {
  title: string;
  /** The types that `own` reads. */
  needs: readonly RecordType[];
  /**
   * Called only inside `WithRecords`, so it may rely on the types in `needs` and on no others.
   */
  own: () => RecordLine[];
  /** Leaves out what every mode is told of. */
  only?: boolean;
}

export function AttentionCard({ title, needs, own, only = false }: AttentionProps) {
  return (
    <Card title={title}>
      <WithRecords types={needs}>
        {() => (only ? <RecordLines lines={own()} most={MOST_LINES} /> : <AttentionLines own={own()} />)}
      </WithRecords>
    </Card>
  );
}
