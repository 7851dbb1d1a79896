import { type FarmList, type FarmRecords, live } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import type { Joined } from '#core/requests/joined.ts';
import type { Result } from '#core/requests/request.ts';
import type { Tone } from '#ui/theme/tone.ts';
import { isFigureColumn } from '../frame/figure-column.ts';
import { findRecord } from '../store/farm-store.ts';

const SAMPLED_ROWS = 20;

export type Words = readonly [english: string, swahili: string];

/** A way to another dashboard. */
export interface Way {
  kind: string;
  id: string;
  label: string;
}

export type Cell = string | Way | undefined;

export const cellText = (cell: Cell): string => (typeof cell === 'object' ? cell.label : (cell ?? ''));

/** The plain label where there is nothing to open. */
export function wayTo(kind: string, id: string | undefined, label: string | undefined): Cell {
  return id ? { kind, id, label: label || id } : label;
}

interface SectionContent {
  title: string;
  columns: { header: string; isFigure: boolean }[];
  /** Each row works out its cells when it is shown. */
  rows: (() => Cell[])[];
}

type Section<Entity> = (entity: Entity) => SectionContent;

export function section<Entity, Row>(
  title: Words,
  rowsOf: (entity: Entity) => readonly Row[] | undefined,
  columns: readonly (readonly [heading: Words, cell: (row: Row) => Cell])[],
): Section<Entity> {
  return (entity) => {
    const rows = (rowsOf(entity) ?? []).map((row) => () => columns.map(([, cell]) => cell(row)));
    const samples = rows.slice(0, SAMPLED_ROWS).map((cells) => cells().map(cellText));
    return {
      title: lang(...title),
      rows,
      columns: columns.map(([heading], place) => ({
        header: lang(...heading),
        isFigure: isFigureColumn(samples.map((texts) => texts[place] ?? '')),
      })),
    };
  };
}

export interface Tile<Entity> {
  label: Words;
  value: (entity: Entity) => string;
  color?: Tone;
  hint?: Words;
}

export interface EditField<Key = string> {
  key: Key;
  label: Words;
  coerce?: 'string' | 'number' | 'boolean';
}

type Open = (kind: string, id: string) => unknown;

interface Action<Entity> {
  label: Words;
  run: (id: string, entity: Entity, open: Open) => unknown;
  /** For those who may pay, or ask for a payment. */
  pays?: true;
}

interface DashboardParts<Entity> {
  entityType: string;
  title: (entity: Entity) => string | undefined;
  subtitle: (entity: Entity) => string;
  tiles: Tile<Entity>[];
  sections: Section<Entity>[];
  actions?: Action<Entity>[];
  edit: EditField<keyof Entity & string>[];
  /** The heading of the printed page, over the figures and the lists. */
  paper?: Words;
}

/** A dashboard worked out for one record, for the screen and for paper alike. */
export interface DashboardContent {
  title: string;
  subtitle: string;
  tiles: { label: string; value: string; tone: Tone | undefined; caption: string | undefined }[];
  sections: SectionContent[];
  actions: { label: string; run: (open: Open) => unknown; pays: boolean }[];
  /** What the edit panel starts from. */
  stored: (key: string) => unknown;
}

export interface Dashboard extends Pick<DashboardParts<never>, 'entityType' | 'paper'> {
  edit: EditField[];
  /** The farm's list that holds its records, unless the server does. */
  list?: FarmList;
  /** Reads the server's record. */
  load?: (id: string) => Promise<Result>;
  patch?: ServerRecords<unknown>['patch'];
  /** Nothing when the record is gone. */
  contentOf: (id: string) => DashboardContent | undefined;
}

function contentReader<Entity extends object>(
  parts: DashboardParts<Entity>,
  find: (id: string) => Entity | undefined,
): Dashboard['contentOf'] {
  return (id) => {
    const entity = find(id);
    if (!entity) return undefined;
    return {
      title: parts.title(entity) || parts.entityType,
      subtitle: parts.subtitle(entity),
      tiles: parts.tiles.map(({ label, value, color, hint }) => ({
        label: lang(...label),
        value: value(entity) || '—',
        tone: color,
        caption: hint && lang(...hint),
      })),
      sections: parts.sections.map((sectionOf) => sectionOf(entity)),
      actions: (parts.actions ?? []).map(({ label, run, pays = false }) => ({
        label: lang(...label),
        run: (open) => run(id, entity, open),
        pays,
      })),
      stored: (key) => Reflect.get(entity, key),
    };
  };
}

/** Of records that the farm keeps itself. */
export function farmDashboard<List extends FarmList>(list: List, parts: DashboardParts<FarmRecords[List]>): Dashboard {
  const find = (id: string) => live([findRecord(list, id)].flatMap((record) => record ?? []))[0];
  return { ...parts, list, contentOf: contentReader(parts, find) };
}

export interface ServerRecords<Entity> {
  read: (id: string) => Joined<Entity | undefined>;
  patch?: (id: string, fields: object) => Promise<Result>;
}

/** Of records that the server holds. */
export function serverDashboard<Entity extends object>(
  { read, patch }: ServerRecords<Entity>,
  parts: DashboardParts<NoInfer<Entity>>,
): Dashboard {
  return {
    ...parts,
    ...(patch && { patch }),
    load: (id) => read(id).load(),
    contentOf: contentReader(parts, (id) => read(id).data),
  };
}
