import { Printer } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { printPage } from './print-page.tsx';

export interface AuditSection {
  title: string;
  headers: string[];
  rows: (string | number | undefined)[][];
}

interface AuditPackProps {
  title: string;
  sections: AuditSection[];
}

const noneInScope = () => lang('None in scope.', 'Hakuna kinachohusika.');

function printAuditPack({ title, sections }: AuditPackProps): void {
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

/** The tables that an inspector asks for, on screen and in print. */
export function AuditPack(pack: AuditPackProps) {
  return (
    <Card
      title={pack.title}
      actions={
        <Button icon={Printer} size="small" onClick={() => printAuditPack(pack)}>
          {lang('Print / export pack', 'Chapisha / hamisha kifurushi')}
        </Button>
      }
    >
      {pack.sections.map(({ title, headers, rows }) => (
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
      ))}
    </Card>
  );
}
