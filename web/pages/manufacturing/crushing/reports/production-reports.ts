/*
 * Turns the crushing log into reports on production, stock, blasting, quarry work, equipment, fuel
 * and mixing. Each builder calls the log with the record types it needs and returns a table with
 * its kpis. Tables with a row per record come from `register`, those with a row per group from
 * `summary`, and the stock report makes its rows from a computed stock position. The builders keep
 * no state, so the period is decided wholly by the log they are given.
 */
import { detailNumber, detailText } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { consumedBy, crushingComputeStock, type StockRow } from '#contract/manufacturing/crushing/stock-position.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { kpi, type Report, type ReportColumn, tableOf } from '#documents/reports/report.ts';
import { processName } from '#features/crushing/process-name.ts';
import { WORDS } from '#ui/common-words.ts';
import { having, litresText, outputOf, plantYield, type Records, tonnesText, yieldText } from '../frame/figures.ts';
import { settings } from '../frame/quarry.ts';
import { headOf } from '../frame/terms.ts';
import type { Log } from '../overview/kpis.ts';
import { stockFigures, tonnesList } from '../records/stock.ts';
import { asTyped, howMany, measured, register, summary, summed, sumOf } from './report-tables.ts';

export function productionYield(log: Log): Report {
  const runs = log(TYPE.run);
  // The plant's yield is not an average of the rows. A row compares one run's output with its own
  // input, while the plant figure compares secondary output with primary input over all runs.
  const { primaryIn, secondaryOut, text } = plantYield(runs);
  // Any stage other than 'primary' is shown as secondary. The yield is taken from the unrounded
  // output, and a dash stands in when yieldText gives nothing.
  return {
    subtitle: lang(
      'Primary (jaw) and secondary (cone + screen) runs — per-stage yield, and plant yield as secondary output ÷ primary input.',
      'Usagaji wa kwanza (jaw) na wa pili (cone + chekecheo) — ufanisi wa kila hatua, na ufanisi wa kiwanda kama uzalishaji wa hatua ya pili ÷ malighafi ya hatua ya kwanza.',
    ),
    ...register(runs, [
      [
        headOf('Stage'),
        ({ details }) => (details.Stage === 'primary' ? lang('Primary', 'Awali') : lang('Secondary', 'Pili')),
      ],
      asTyped('Operator'),
      [headOf('Input (t)'), ({ details }) => detailNumber(details, 'Input (t)')],
      [lang('Output (t)', 'Uzalishaji (t)'), ({ details }) => roundMoney(outputOf(details))],
      [
        lang('Yield', 'Ufanisi'),
        ({ details }) => yieldText(outputOf(details), detailNumber(details, 'Input (t)')) ?? '—',
      ],
    ]),
    kpis: [
      kpi('Primary in', 'Iliyoingia, hatua ya awali', tonnesText(primaryIn)),
      kpi('Secondary out', 'Iliyotoka, hatua ya pili', tonnesText(secondaryOut)),
      kpi('Plant yield', 'Ufanisi wa kiwanda', text),
      kpi('Runs', 'Mizunguko', runs.length),
    ],
  };
}

export function stockPosition(log: Log): Report {
  // Runs, mixes and tickets are all needed, as stock is produced, blended and weighed out. Since
  // the log holds one period, the balance that comes back is the movement within it and not the
  // tonnes in the yard.
  const rows = crushingComputeStock([TYPE.run, TYPE.mix, TYPE.ticket].flatMap(log), settings().products);
  // The columns follow the shared list of stock figures, so a figure added there appears here too.
  // Only `balance` gets another header, because over a period it is a difference and not a level.
  const figures = stockFigures().map(([header, field]): ReportColumn<StockRow> => [
    field === 'balance' ? lang('Change (t)', 'Badiliko (t)') : header,
    (row) => roundMoney(row[field]),
  ]);
  // The kpi adds the unrounded balances and rounds once, which keeps the rounding of single rows
  // from piling up.
  return {
    subtitle: lang(
      'Produced, blended and weighed out in this period, and how that changed the stock of each product.',
      'Kilichozalishwa, kilichochanganywa na kilichopimwa kikitoka katika kipindi hiki, na jinsi stoki ya kila bidhaa ilivyobadilika.',
    ),
    ...tableOf(rows, [[WORDS.product(), ({ name }) => name], ...figures]),
    kpis: [
      kpi('Products tracked', 'Bidhaa', rows.length),
      kpi('Change in the period (t)', 'Badiliko katika kipindi (t)', roundMoney(sumBy(rows, ({ balance }) => balance))),
    ],
  };
}

export function blastRegister(log: Log): Report {
  const blasts = log(TYPE.blast);
  // The explosive quantity is joined to its unit as text, such as "50 kg", because rows may use
  // different units and could not be added up. Holes, volume and tonnage go through `measured`,
  // which gives numbers.
  return {
    subtitle: lang(
      'Drilling & blasting — explosives, holes, volume and expected tonnage.',
      'Ulipuaji — vilipuzi, mashimo, ujazo na tani zinazotarajiwa.',
    ),
    ...register(blasts, [
      asTyped('Blaster'),
      asTyped('Target material', lang('Target', 'Lengo')),
      asTyped('Explosive'),
      [
        lang('Qty', 'Kiasi'),
        ({ details }) => `${detailText(details, 'Explosive qty')} ${detailText(details, 'Explosive unit')}`,
      ],
      measured('Holes (RM)'),
      measured('CBM'),
      measured('Tonnage'),
    ]),
    kpis: [kpi('Blasts', 'Milipuko', blasts.length), kpi('Tonnage', 'Tani', sumOf(blasts, 'Tonnage'))],
  };
}

export function quarryActivity(log: Log): Report {
  // "Entries" counts records, while "Trips" adds up the number written in each one: three entries
  // of 10 trips show 3 and 30. Work without a process is gathered in a row of its own.
  const work = log(TYPE.activity);
  return {
    title: lang('Quarry Activity by Process', 'Shughuli za Machimbo kwa Mchakato'),
    subtitle: lang(
      'Rock movement by process — trips, tonnage and machine hours.',
      'Uhamishaji wa mawe kwa mchakato — safari, tani na saa za mitambo.',
    ),
    ...summary(
      work,
      ['Process'],
      [howMany(lang('Entries', 'Rekodi')), summed('Trips'), summed('Tonnage'), summed('Hours')],
    ),
    kpis: [
      kpi('Entries', 'Rekodi', work.length),
      kpi('Trips', 'Safari', sumOf(work, 'Trips')),
      kpi('Tonnage', 'Tani', tonnesText(sumOf(work, 'Tonnage'))),
      kpi('Hours', 'Saa', sumOf(work, 'Hours')),
    ],
  };
}

export function equipmentUtilization(log: Log): Report {
  const cards = log(TYPE.card);
  // One card with any text in this field flags the machine's row for the whole period. Otherwise
  // the cell stays empty, which makes the flagged rows stand out.
  const isFlagged = (own: Records) => own.some(({ details }) => detailText(details, 'Maintenance needed'));
  return {
    subtitle: lang(
      'Hours, fuel and downtime from daily equipment cards.',
      'Saa, mafuta na kusimama kutoka kadi za kila siku.',
    ),
    ...summary(
      cards,
      ['Equipment'],
      [
        howMany(lang('Days', 'Siku')),
        summed('Hours used', headOf('Hours')),
        summed('Fuel issued (L)', lang('Fuel (L)', 'Mafuta (L)')),
        summed('Downtime (hrs)', lang('Downtime', 'Kusimama')),
        [lang('Maint. flagged', 'Matengenezo'), (own) => (isFlagged(own) ? WORDS.yes() : '')],
      ],
    ),
    kpis: [
      kpi('Cards', 'Kadi', cards.length),
      kpi('Hours', 'Saa', sumOf(cards, 'Hours used')),
      kpi('Fuel (L)', 'Mafuta (L)', sumOf(cards, 'Fuel issued (L)')),
      kpi('Downtime (h)', 'Kusimama (saa)', sumOf(cards, 'Downtime (hrs)')),
    ],
  };
}

/**
 * Makes a cell that lists the different values of one detail within a group, in the order they are
 * met. Names are converted before the Set, so two spellings that give the same displayed name
 * appear once. Values B, A, B and an empty one give "B, A" when conversion leaves them as they
 * are.
 */
const distinct = (key: string) => (records: Records) =>
  [...new Set(records.map(({ details }) => processName(detailText(details, key))))].filter(Boolean).join(', ');

export function fuelUsage(log: Log): Report {
  // Issues and purchases are the same record type and differ by 'Entry type', so they must be
  // split before any sum. Otherwise bought litres would be added to used ones.
  const entries = (type: string) => having(log(TYPE.fuel), 'Entry type', type);
  // The table covers issues alone; purchases appear only as a kpi. A row stands for a machine, or
  // for a process where the record names no equipment.
  return {
    subtitle: lang(
      'Diesel issued to machines vs purchased into the reservoir.',
      'Dizeli iliyotolewa kwa mitambo dhidi ya iliyonunuliwa.',
    ),
    ...summary(
      entries('issue'),
      ['Equipment', 'Process'],
      [
        summed('Litres'),
        [lang('Operator(s)', 'Opereta'), distinct('Operator')],
        [lang('Process(es)', 'Mchakato'), distinct('Process')],
      ],
    ),
    kpis: [
      kpi('Issued', 'Zimetolewa', litresText(sumOf(entries('issue'), 'Litres'))),
      kpi('Purchased', 'Zimenunuliwa', litresText(sumOf(entries('purchase'), 'Litres'))),
    ],
  };
}

export function mixingRegister(log: Log): Report {
  // What a blend used up is worked out from the record by `consumedBy`, which comes from the same
  // module as the stock calculation in stockPosition.
  return {
    subtitle: lang(
      'Blends prepared from base products at your mix ratios.',
      'Michanganyiko kutoka bidhaa za msingi kwa uwiano wako.',
    ),
    ...register(log(TYPE.mix), [
      asTyped('Product'),
      measured('Quantity (t)', lang('Qty (t)', 'Kiasi (t)')),
      [lang('Consumed', 'Imetumika'), ({ details }) => tonnesList(consumedBy(details))],
    ]),
    kpis: [kpi('Mixes', 'Michanganyiko', log(TYPE.mix).length)],
  };
}
