import type { Labour, WorkLogEntry } from '../labour/labour-records.ts';
import {
  type Activity,
  type Farm,
  type FarmBlob,
  type FarmExpense,
  type FarmRecord,
  live,
  type NamedPlace,
  type PlaceIds,
  type Plant,
  type Plot,
  type Sale,
  type SubPlot,
} from './farm-records.ts';

export interface Place {
  farm?: Farm | undefined;
  plot?: Plot | undefined;
  subPlot?: SubPlot | undefined;
}

/** These find records in the trash too. */
interface Lookups {
  blob: FarmBlob;
  farms: Map<string | undefined, Farm>;
  plots: Map<string | undefined, Plot>;
  subPlots: Map<string | undefined, SubPlot>;
  activities: Map<string | undefined, Activity>;
  plants: Map<string | undefined, Plant>;
}

/** The live records at a farm, a plot or a sub-plot, with those of the places inside it. */
type Within<Row> = (placeId: string) => readonly Row[];

export interface FarmIndex extends Lookups {
  labour: Labour;
  /** The entries that count towards costs and quantities. */
  workLogs: WorkLogEntry[];
  plotsOf: Within<Plot>;
  subPlotsOf: Within<SubPlot>;
  activitiesIn: Within<Activity>;
  salesIn: Within<Sale>;
  expensesIn: Within<FarmExpense>;
  workLogsIn: Within<WorkLogEntry>;
}

function byId<Row extends FarmRecord>(records: readonly Row[]): Map<string | undefined, Row> {
  return new Map(records.map((record) => [record.id, record]));
}

/** The plot decides the farm, whatever farm the record itself names. */
export function placeOf(lookups: Lookups, { farmId, plotId, subPlotId }: PlaceIds): Place {
  const subPlot = lookups.subPlots.get(subPlotId);
  const plot = lookups.plots.get(plotId) ?? lookups.plots.get(subPlot?.plotId);
  return { farm: lookups.farms.get(plot?.farmId) ?? lookups.farms.get(farmId), plot, subPlot };
}

/** Where a sale or an expense belongs. One that has no ids is placed by its names. */
export function placeOfNamed(lookups: Lookups, record: NamedPlace): Place {
  if (record.farmId || record.plotId || record.subPlotId) return placeOf(lookups, record);
  const { farms, plots, subPlots } = lookups.blob;
  const farm = live(farms).find(({ name }) => name === record.farmName);
  const plot = live(plots).find(({ name, farmId }) => name === record.plotName && (!farm || farmId === farm.id));
  const subPlot = live(subPlots).find(({ name, plotId }) => name === record.subPlotName && plotId === plot?.id);
  return placeOf(lookups, { farmId: farm?.id, plotId: plot?.id, subPlotId: subPlot?.id });
}

/**
 * An entry without a place of its own is where its activity is. One that names nothing at all belongs to the company's
 * farm, while there is only one.
 */
export function placeOfEntry(lookups: Lookups, entry: WorkLogEntry): Place {
  if (entry.farmId || entry.plotId || entry.subPlotId) return placeOf(lookups, entry);
  if (entry.linkedActivityId) return placeOf(lookups, lookups.activities.get(entry.linkedActivityId) ?? {});
  return entry.projectId ? {} : { farm: onlyFarm(lookups.blob) };
}

export function onlyFarm(blob: FarmBlob): Farm | undefined {
  const farms = live(blob.farms);
  return farms.length === 1 ? farms[0] : undefined;
}

export function idsOf({ farm, plot, subPlot }: Place): Required<PlaceIds> {
  return { farmId: farm?.id ?? '', plotId: plot?.id ?? '', subPlotId: subPlot?.id ?? '' };
}

export function namesOf({ farm, plot, subPlot }: Place) {
  return { farmName: farm?.name ?? '', plotName: plot?.name ?? '', subPlotName: subPlot?.name ?? '' };
}

/** "Shamba Kuu / Plot A1 / North half" */
export function placePath({ farmName, plotName, subPlotName }: NamedPlace): string {
  return [farmName, plotName, subPlotName].filter(Boolean).join(' / ');
}

/** Groups on first use, since most screens ask for only a few of the lists. */
function within<Row>(records: readonly Row[], locate: (record: Row) => Place): Within<Row> {
  let groups: Map<string, Row[]> | undefined;

  function group() {
    const found = new Map<string, Row[]>();
    for (const record of records) {
      const { farm, plot, subPlot } = locate(record);
      for (const place of [farm, plot, subPlot]) {
        if (place && !found.get(place.id)?.push(record)) found.set(place.id, [record]);
      }
    }
    return found;
  }

  return (placeId) => (groups ??= group()).get(placeId) ?? [];
}

export function indexFarms(blob: FarmBlob, labour: Labour = { logs: [] }): FarmIndex {
  const lookups: Lookups = {
    blob,
    farms: byId(blob.farms),
    plots: byId(blob.plots),
    subPlots: byId(blob.subPlots),
    activities: byId(blob.activities),
    plants: byId(blob.plants),
  };
  const workLogs = labour.logs.filter(({ status }) => status !== 'disputed');
  return {
    ...lookups,
    labour,
    workLogs,
    plotsOf: within(live(blob.plots), ({ farmId }) => placeOf(lookups, { farmId })),
    subPlotsOf: within(live(blob.subPlots), ({ plotId }) => placeOf(lookups, { plotId })),
    activitiesIn: within(live(blob.activities), (activity) => placeOf(lookups, activity)),
    salesIn: within(live(blob.revenues), (sale) => placeOfNamed(lookups, sale)),
    expensesIn: within(live(blob.expenses), (expense) => placeOfNamed(lookups, expense)),
    workLogsIn: within(workLogs, (entry) => placeOfEntry(lookups, entry)),
  };
}
