/*
 * Gathers the documents attached to clearing work into one searchable list, without keeping any
 * list of its own. The rows are built from four kinds of record: a job's checklist, customs
 * declarations, packages and permits. Each source is reduced to the same row shape, so one set of
 * columns serves them all, and the clearingJobId carried on a row leads from a document back to
 * its job.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { textColumn } from '#ui/table/columns.tsx';
import { DerivedList } from '../../register/derived-list.tsx';
import { humanDisplay, label } from '../../register/display.ts';
import { openRecord } from '../../register/openers.ts';
import { rowsOf } from '../../register/records.ts';
import { statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { jobNumber } from '../clearing-data.ts';
import { checklistRows } from '../jobs/job-rules.ts';

interface VaultRow {
  doc: string;
  type: string;
  clearingJobId: string | undefined;
  status: string | undefined;
  ref: string;
}

/**
 * Gives one row for each entry of documentRefs, so a record with no attachments adds nothing to
 * the vault. The status belongs to the whole record and is repeated on each of its rows.
 */
function attachments(
  type: string,
  name: string,
  { clearingJobId, documentRefs = [] }: { clearingJobId?: string; documentRefs?: string[] },
  status: string | undefined,
): VaultRow[] {
  // Counting starts at 1 for the reader: two references on a package are offered the names “Cargo
  // document 1” and “Cargo document 2”.
  return documentRefs.map((ref, place) => ({
    type,
    clearingJobId,
    status,
    doc: humanDisplay(ref, `${name} ${place + 1}`),
    ref: humanDisplay(ref, lang('Attached', 'Imeambatishwa')),
  }));
}

/**
 * Checklist items appear even when no file is attached, as pending if they have no status, while a
 * permit needs a documentRef to be listed.
 */
function documentVaultRows(): VaultRow[] {
  return [
    ...checklistRows(rowsOf('clearing_job')).map(({ job, item }) => ({
      doc: label(item.label || item.key || 'document'),
      type: lang('Checklist', 'Orodha'),
      clearingJobId: job.clearingJobId,
      status: item.status || 'pending',
      ref: humanDisplay(item.documentRef || item.ref),
    })),
    ...rowsOf('customs_declaration').flatMap((declared) =>
      attachments(
        TRADE.declaration(),
        lang('Declaration document', 'Hati ya tamko'),
        declared,
        declared.assessmentStatus || 'lodged',
      ),
    ),
    ...rowsOf('clearing_package').flatMap((cargo) =>
      attachments(lang('Cargo', 'Mzigo'), lang('Cargo document', 'Hati ya mzigo'), cargo, cargo.status),
    ),
    ...rowsOf('cargo_permit')
      .filter(({ documentRef }) => documentRef)
      .map(({ authority = '', permitType = '', clearingJobId, status, documentRef }) => ({
        doc: `${authority} ${permitType}`,
        type: lang('Permit', 'Kibali'),
        clearingJobId,
        status,
        ref: humanDisplay(documentRef, lang('Permit attached', 'Kibali kimeambatishwa')),
      })),
  ];
}

/**
 * The key is the row's place in the joined list, because one record can give several rows and its
 * id would repeat. A row without a clearingJobId ignores the click.
 */
export function DocumentVault() {
  return (
    <DerivedList<VaultRow & { key: string }>
      heading={lang('Document vault (6-year archival)', 'Hifadhi ya nyaraka (miaka 6)')}
      from={['clearing_job', 'customs_declaration', 'clearing_package', 'cargo_permit']}
      rows={() => documentVaultRows().map((row, place) => ({ ...row, key: String(place) }))}
      rowKey={(row) => row.key}
      onRowClick={({ clearingJobId }) => clearingJobId && openRecord('clearing_job', clearingJobId)}
      search={lang('Search documents…', 'Tafuta nyaraka…')}
      empty={lang(
        'No documents archived yet. BL, invoices, permits, declarations and cargo docs gather here for the 6-year retention window.',
        'Bado hakuna nyaraka. BL, ankara, vibali, matamko na hati za mizigo hukusanyika hapa kwa miaka 6.',
      )}
      columns={[
        textColumn(TRADE.document(), (row) => row.doc, { strong: true }),
        textColumn(WORDS.type(), (row) => row.type),
        textColumn(lang('Shipment', 'Mzigo'), (row) => jobNumber(row.clearingJobId)),
        statusColumn(),
        textColumn(WORDS.reference(), (row) => row.ref),
      ]}
    />
  );
}
