/*
 * Shows a set of audit tables and prints the same set. The sections are worked out once from the
 * records of the whole company and held in one resource, which feeds both the lists on screen and
 * the print button. The screen pages its rows by ten, whereas the print takes all of them.
 */
import { Printer } from 'lucide-preact';
import { useMemo } from 'preact/hooks';
import type { RecordType } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { printPage } from './print-page.tsx';
import { currentLocationId, fromRecords, ofCompany } from './records.ts';

export interface AuditSection {
  title: string;
  headers: string[];
  /**
   * Cells match `headers` by position. An undefined cell prints as blank.
   */
  rows: (string | number | undefined)[][];
}

interface AuditPackProps {
  title: string;
  /** The records that its sections are drawn from. */
  needs: readonly RecordType[];
  sections: () => AuditSection[];
}

const noneInScope = () => lang('None in scope.', 'Hakuna kinachohusika.');

/**
 * A column is laid out as figures as soon as one cell begins with `TSh `: `TSh 5,000` next to a
 * blank cell is enough, while a column of plain counts such as 12 is not. An empty section keeps
 * its heading and says so, so the reader sees that it was covered.
 */
function printAuditPack(title: string, sections: AuditSection[]): void {
  void printPage(
    title,
    <>
      {sections.map(({ title: heading, headers, rows }) => (
        <>
          <h2>{heading}</h2>
          {rows.length > 0 ? (
            <PlainTable
              headers={headers}
              rows={rows.map((row) => row.map((cell) => String(cell ?? '')))}
              figures={headers.map((_header, column) => rows.some((row) => String(row[column]).startsWith('TSh ')))}
            />
          ) : (
            <p>{noneInScope()}</p>
          )}
        </>
      ))}
    </>,
  );
}

/** The tables that an inspector asks for, on screen and in print: those of the whole company. */
export function AuditPack({ title: packTitle, needs, sections }: AuditPackProps) {
  // `ofCompany` is needed twice: the outer one covers the creation of the resource, the inner one
  // covers `sections`, which is called separately through `fromRecords`. The memo depends on the
  // location alone, so new `needs` or `sections` do not rebuild the pack by themselves.
  const pack = useMemo(() => ofCompany(() => fromRecords(needs, () => ofCompany(sections))), [currentLocationId.value]);
  // The button stays disabled until this is present, and prints exactly these tables.
  const { data } = pack;
  return (
    <Card
      title={packTitle}
      actions={
        <Button icon={Printer} size="small" disabled={!data} onClick={() => data && printAuditPack(packTitle, data)}>
          {lang('Print / export pack', 'Chapisha / hamisha kifurushi')}
        </Button>
      }
    >
      <Loaded resource={pack}>
        {(tables) =>
          tables.map(({ title, headers, rows }) => (
            <RecordList
              key={title}
              heading={title}
              label={title}
              search={false}
              pageSize={10}
              source={rows}
              rowKey={(row) => String(rows.indexOf(row))}
              empty={noneInScope()}
              columns={headers.map((header, index) =>
                textColumn(header, (row: AuditSection['rows'][number]) => row[index]),
              )}
            />
          ))
        }
      </Loaded>
    </Card>
  );
}
