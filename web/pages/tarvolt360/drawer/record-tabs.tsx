/*
 * Renders the contents of the drawer's tabs: activity, links to other modules, documents and print
 * choices. ActivityFlow requests the entries of one record, whereas LinkedRefs filters the shared
 * moduleLinks by record and, if asked, by module. DocumentPanel derives its rows from the record
 * itself and, when that names a trip, from the trip's proofs of delivery. PrintPack only offers
 * captions and hands the chosen one back to its caller, which does the printing.
 */
import { FileText } from 'lucide-preact';
import { fieldsOf } from '#contract/fields.ts';
import { firstTextIn, listIn, type RecordType, textIn } from '#contract/fleet/record-types.ts';
import type { ModuleLink, RecordRef } from '#contract/fleet/register-requests.ts';
import { base64ToBytes } from '#core/files/base64.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Tile } from '#ui/display/card.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { humanDisplay, label, statusLook } from '../register/display.ts';
import { fleetData, moduleLinks, rowsOf } from '../register/records.ts';
import { WithRecords } from '../register/register-list.tsx';

/**
 * The record's type and id go along as the query. An entry without an eventName is treated as
 * 'activity', and one without a summary takes the event's label as its title, so that label then
 * appears in both title and time.
 */
export function ActivityFlow({ of }: { of: RecordRef }) {
  const activities = fleetData.useList('GET /tarvolt360/activity', 'activities?', { query: of });
  return (
    <Loaded resource={activities}>
      {(entries) =>
        entries.length === 0 ? (
          <EmptyState compact>{lang('No activity yet.', 'Bado hakuna shughuli.')}</EmptyState>
        ) : (
          <Timeline
            label={lang('Activity flow', 'Mtiririko wa shughuli')}
            entries={entries.map(({ summary, eventName = 'activity', createdAt }) => ({
              title: summary || label(eventName),
              time: `${formatDateTime(createdAt)} - ${label(eventName)}`,
            }))}
          />
        )
      }
    </Loaded>
  );
}

/**
 * Shows the links exactly as given, so filtering is the caller's task. The empty text is passed on
 * only when there are no rows; otherwise the table gets false.
 */
export function LinkTable({ links, empty }: { links: ModuleLink[]; empty: string }) {
  return (
    <Table<ModuleLink>
      cards
      label={lang('Linked modules', 'Moduli zilizounganishwa')}
      rows={links}
      empty={links.length === 0 && empty}
      columns={[
        textColumn(lang('Module', 'Moduli'), (link) => label(link.targetModule)),
        textColumn(WORDS.type(), (link) => label(link.targetType)),
        textColumn(lang('Target', 'Lengo'), (link) => humanDisplay(link.targetId)),
        badgeColumn(WORDS.status(), (link) => statusLook(link.status)),
      ]}
    />
  );
}

/**
 * Leaving out modules shows links to every module. An empty array would show none, because ??
 * replaces only the undefined that comes from a missing list, not the false from includes.
 */
export function LinkedRefs({ of, modules }: { of: RecordRef; modules?: string[] }) {
  // Type and id are compared together, because moduleLinks holds links of other records too.
  const isShown = (link: ModuleLink) =>
    link.recordType === of.recordType &&
    link.recordId === of.recordId &&
    (modules?.includes(link.targetModule) ?? true);
  return (
    <Loaded resource={moduleLinks}>
      {(links) => (
        <LinkTable
          links={links.filter(isShown)}
          empty={lang('No linked references yet.', 'Bado hakuna kumbukumbu zilizounganishwa.')}
        />
      )}
    </Loaded>
  );
}

/**
 * The ref can be an id, a readable name or a whole data URL. The table passes it to humanDisplay
 * together with the fallback, while openAction inspects it for file contents. The status is a raw
 * key that statusLook turns into a badge.
 */
interface DocumentRow {
  kind: string;
  ref: string;
  fallback: string;
  status: string;
}

/**
 * Collects the rows in a fixed order: document refs, photos, checklist, single reference fields,
 * then proofs of delivery. It reads the proofs through rowsOf, so it belongs inside the
 * WithRecords callback of DocumentPanel.
 */
function documentRows(record: object): DocumentRow[] {
  // The default status applies to undefined only; an empty text passed in is kept.
  const row = (kind: string, ref: unknown, fallback: string, status = 'linked') => ({
    kind,
    ref: String(ref),
    fallback,
    status,
  });
  const photoAttached = lang('Photo attached', 'Picha imeambatishwa');
  // A trip may have several proofs, and each one with the same tripId adds its own group of rows.
  // Without a tripId nothing is looked up, which also keeps proofs that lack one from matching.
  const proofs = textIn(record, 'tripId')
    ? rowsOf('proof_of_delivery').filter(({ tripId }) => tripId === textIn(record, 'tripId'))
    : [];
  // A record with a podId lists no photos of its own here: when a proof with a tripId is opened,
  // it is found again among the proofs, and its photos would appear twice. A proof with two photos
  // and a signature gives four rows: one for itself, two for photos and one for the signature.
  return [
    ...listIn(record, 'documentRefs').map((ref) =>
      row(lang('Document', 'Hati'), ref, lang('Document attached', 'Hati imeambatishwa')),
    ),
    ...(textIn(record, 'podId') ? [] : listIn(record, 'photoRefs')).map((ref) =>
      row(lang('Photo', 'Picha'), ref, photoAttached),
    ),
    ...listIn(record, 'documentChecklist')
      .map((entry): object => fieldsOf(entry))
      .map((item) =>
        row(
          label(firstTextIn(item, 'label', 'key')) || lang('Document', 'Hati'),
          textIn(item, 'documentRef') || label(textIn(item, 'key')) || '-',
          lang('Checklist item', 'Kipengele cha orodha'),
          textIn(item, 'status'),
        ),
      ),
    ...['documentRef', 'receiptDocumentRef', 'customerSignatureRef', 'teamworkTaskId']
      .filter((field) => textIn(record, field))
      .map((field) => row(label(field), textIn(record, field), label('linked'))),
    ...proofs.flatMap(({ recipientName, podId, status = 'captured', photoRefs = [], signatureRef }) => [
      row('POD', recipientName || podId, label('proof_of_delivery'), status),
      ...photoRefs.map((ref) => row(lang('POD photo', 'Picha ya POD'), ref, photoAttached)),
      ...(signatureRef
        ? [row(lang('POD signature', 'Sahihi ya POD'), signatureRef, lang('Signature captured', 'Sahihi imechukuliwa'))]
        : []),
    ]),
  ];
}

/**
 * Offers to open a row only if its ref carries the file itself. For an ordinary id or name the
 * result is false, which rowActions receives in place of an action.
 */
function openAction({ kind, ref }: DocumentRow) {
  // The pattern must match the whole ref, and the payload may hold only the standard base64
  // alphabet with padding at the end. 'data:image/png;base64,AAAA' gives 'AAAA'. An empty payload
  // gives an empty text, not undefined, so it still counts as a match.
  const encoded = /^data:[^,]*;base64,([A-Za-z\d+/]*=*)$/.exec(ref)?.[1];
  return (
    encoded !== undefined && {
      label: WORDS.open(),
      // The Blob is built without a type, so the media type in the data URL is not passed on;
      // openUploadedFile gets the bytes and the row's kind.
      run: () => openUploadedFile(new Blob([base64ToBytes(encoded)]), kind),
    }
  );
}

/**
 * Proofs are requested on the same condition under which documentRows reads them, a tripId on the
 * record. The two checks have to change together.
 */
export function DocumentPanel({ record }: { record: object }) {
  return (
    <WithRecords types={textIn(record, 'tripId') ? ['proof_of_delivery'] : []}>
      {() => {
        // Computed inside the callback because the rows depend on the records that WithRecords was
        // asked for.
        const rows = documentRows(record);
        return (
          <Table<DocumentRow>
            cards
            label={lang('Documents and compliance', 'Hati na uzingatiaji')}
            rows={rows}
            empty={rows.length === 0 && lang('No linked documents yet.', 'Bado hakuna hati zilizounganishwa.')}
            rowActions={(row) => [openAction(row)]}
            columns={[
              textColumn(WORDS.type(), (row) => row.kind),
              textColumn(WORDS.reference(), (row) => humanDisplay(row.ref, row.fallback)),
              badgeColumn(WORDS.status(), (row) => statusLook(row.status)),
            ]}
          />
        );
      }}
    </WithRecords>
  );
}

/**
 * PrintPack uses these captions as keys, so within one type they must differ from each other in
 * both languages. A type without a list of its own gets the three general captions at the end.
 */
function packCaptions(type: RecordType): string[] {
  if (type === 'rental_booking')
    return [
      lang('Rental contract', 'Mkataba wa ukodishaji'),
      lang('Handover sheet', 'Fomu ya makabidhiano'),
      lang('Return sheet', 'Fomu ya urejeshaji'),
      lang('Damage charge', 'Tozo ya uharibifu'),
    ];
  if (type === 'clearing_job')
    return [
      lang('Clearing summary', 'Muhtasari wa ugomboaji'),
      lang('Document checklist', 'Orodha ya nyaraka'),
      lang('Cost sheet', 'Fomu ya gharama'),
      lang('Customer update', 'Taarifa kwa mteja'),
    ];
  if (type === 'trip')
    return [
      lang('Trip sheet', 'Fomu ya safari'),
      lang('Driver assignment', 'Kazi ya dereva'),
      lang('Fuel summary', 'Muhtasari wa mafuta'),
      lang('Customer invoice support', 'Kiambatisho cha ankara'),
    ];
  return [
    lang('Record summary', 'Muhtasari wa rekodi'),
    lang('Accounting support', 'Kiambatisho cha uhasibu'),
    lang('Document pack', 'Kifurushi cha hati'),
  ];
}

/**
 * The caption is handed over as translated text, not as an identifier. In the record drawer it
 * becomes the start of the page title, while the printed facts are the same for each tile.
 */
export function PrintPack({ type, print }: { type: RecordType; print: (caption: string) => void }) {
  return (
    <Grid>
      {packCaptions(type).map((caption) => (
        <Tile key={caption} icon={FileText} title={caption} onClick={() => print(caption)} />
      ))}
    </Grid>
  );
}
