/*
 * Works out the coffee stock by playing the records through STOCK_STEPS against a store that is
 * built afresh for each run. After a record is applied or reversed, requireHeld replays everything
 * and refuses the change if it leaves that record or a later one short. stockLedger replays the
 * same records, ignores shortages and sums the changes into lines per commodity, crop and grade.
 * Both depend on the order in which the records are listed.
 */
import { momentOfRecord } from '#contract/manufacturing/action.ts';
import { COMMODITIES, type LedgerRow, stageNamed, type StockLedger } from '#contract/manufacturing/coffee/stock.ts';
import { twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { type ActionRecord, actions } from '../action-records.ts';
import { defineActionRules } from '../action-rules.ts';
import { STOCK_STEPS, type Works } from './stock-steps.ts';
import { createStore, type Draw, type Lot } from './store.ts';

/**
 * What these take is shown as dispatched; what leaves through any other record counts as out.
 */
const DISPATCHES = new Set(['coffee-sale', 'coffee-release-fulfil', 'coffee-movement-dispatch']);

/** The ledger keeps no balances: it is the records, played through in their order. A cancelled one changes nothing. */
function replay(
  context: TenantContext,
  afterEach: (action: ActionRecord, changes: Lot[]) => void,
  onShort: (draw: Draw, held: number, action: ActionRecord | undefined) => void = () => undefined,
): void {
  const changes: Lot[] = [];
  let playing: ActionRecord | undefined;
  const works: Works = {
    store: createStore(
      (change) => changes.push(change),
      (draw, held) => onShort(draw, held, playing),
    ),
    onTheRoad: new Map(),
    deals: new Map(),
  };
  for (const action of actions.list(context, { actionType: { in: Object.keys(STOCK_STEPS) } })) {
    // Must be set before the step runs, since the store reports a shortage from within it.
    playing = action;
    if (!action.isVoided) STOCK_STEPS[action.actionType]?.(works, action.details, action.actionId);
    // Runs for cancelled records too, with no changes, because requireHeld has to find the place
    // of a record that was just reversed. Emptying the list keeps one record's changes out of the
    // next one's.
    afterEach(action, changes.splice(0));
  }
}

/** What was recorded before the changed record can't run short by it, and an old shortage must not stop new work. */
function requireHeld(context: TenantContext, { actionId }: ActionRecord): void {
  // Its place tells what came before it: two records may be of one moment.
  let isPast = false;
  replay(
    context,
    (action) => {
      isPast ||= action.actionId === actionId;
    },
    ({ commodity, batch, kg }, held, action) => {
      // The flag is set only after a record's step, so the changed record is let in by its id.
      // With records A, B and C and a change to B, a shortage at A is passed over and one at B or
      // C is refused.
      if (!isPast && action?.actionId !== actionId) return;
      const stage = stageNamed(commodity);
      const goods = [stage?.en, batch && `of batch ${batch}`].filter(Boolean).join(' ');
      const bidhaa = [stage?.sw, batch && `ya kundi ${batch}`].filter(Boolean).join(' ');
      const [needed, there] = [twoPlaces(kg).toLocaleString('en-US'), held.toLocaleString('en-US')];
      refuse(
        409,
        'insufficient_stock',
        [
          `${goods}: ${needed} kg are needed, and only ${there} kg are held.`,
          `${bidhaa}: zinahitajika kilo ${needed}, lakini zipo kilo ${there} tu.`,
        ],
        {
          needed: twoPlaces(kg),
          held,
        },
      );
    },
  );
}

// Reversing needs the check as well: without an intake, a later sale may have nothing to draw on.
defineActionRules(Object.keys(STOCK_STEPS), { apply: requireHeld, reverse: requireHeld });

type Line = Required<LedgerRow> & Pick<Lot, 'commodity'>;

/**
 * The key leaves out the commodity, since the finished ledger lists each commodity apart.
 */
function emptyLine({ commodity, crop, grade }: Lot): Line {
  return {
    commodity,
    key: `${crop}|${grade}`,
    cropType: crop,
    grade,
    openingBags: 0,
    openingKg: 0,
    inBags: 0,
    inKg: 0,
    outBags: 0,
    outKg: 0,
    dispatchBags: 0,
    dispatchKg: 0,
    closingBags: 0,
    closingKg: 0,
  };
}

function tally(line: Line, unit: 'Kg' | 'Bags', change: number, when: 'before' | 'out' | 'dispatch'): void {
  // Closing moves with every change, so it stays opening plus in, less out and dispatch. A change
  // of 100 and then a dispatch of -60 give in 100, dispatch 60 and closing 40.
  const add = (column: 'opening' | 'in' | 'out' | 'dispatch' | 'closing', amount: number) => {
    line[`${column}${unit}`] = twoPlaces(line[`${column}${unit}`] + amount);
  };
  if (when === 'before') add('opening', change);
  else if (when === 'out' && change > 0) add('in', change);
  // A shipment that counts fewer bags than its sale took leaves fewer dispatched, and brings none in.
  else add(when, -change);
  add('closing', change);
}

/**
 * A line that was emptied within the range stays, because its opening and out are not 0.
 */
const hasFigures = (line: Line) => Object.values(line).some((value) => typeof value === 'number' && value !== 0);

/** `to` is outside the range. What a record takes from a line and puts back in it is tallied as the difference. */
export function stockLedger(
  context: TenantContext,
  from: string,
  to: string,
  covers: (place: string) => boolean,
): StockLedger {
  const lines = new Map<string, Line>();
  replay(context, (action, changes) => {
    const moment = momentOfRecord(action);
    // Moments are compared as text, so `from` and `to` must be written in the form that
    // momentOfRecord gives.
    if (moment >= to) return;
    const leaving = DISPATCHES.has(action.actionType) ? 'dispatch' : 'out';
    // Moving 5 bags between two covered places gives -5 and 5, which cancel out. If only the first
    // place is covered, 5 bags go out.
    const seen = changes.filter(({ place }) => covers(place));
    for (const [key, [first, ...others]] of Map.groupBy(seen, (lot) => `${lot.commodity}|${lot.crop}|${lot.grade}`)) {
      if (!first) continue;
      const line = lines.get(key) ?? emptyLine(first);
      lines.set(key, line);
      const when = moment < from ? 'before' : leaving;
      tally(
        line,
        'Kg',
        others.reduce((sum, { kg }) => sum + kg, first.kg),
        when,
      );
      tally(
        line,
        'Bags',
        others.reduce((sum, { bags }) => sum + bags, first.bags),
        when,
      );
    }
  });
  const shown = [...lines.values()].filter(hasFigures).toSorted((one, other) => one.key.localeCompare(other.key));
  // Every commodity gets its list, even an empty one.
  return Object.fromEntries(
    COMMODITIES.map((commodity) => [commodity, shown.filter((line) => line.commodity === commodity)]),
  );
}
