/*
 * Draws the titled boxes of a printed document: party, delivery, details, sections and summary.
 * They all rest on `Card`, and `kind` goes into the class names so that each can be styled apart.
 * Parties and row lists with nothing to show leave no box behind.
 */
import type { ComponentChildren } from 'preact';
import type {
  Counterparty,
  DetailSection,
  DocumentData,
  PrintRow,
  SummaryRow,
} from '#contract/documents/document-data.ts';

export function Card({ kind, title, children }: { kind: string; title: string; children: ComponentChildren }) {
  return (
    <section class={`doc-card doc-${kind}-card`}>
      <h2 class="doc-card-title">{title}</h2>
      {children}
    </section>
  );
}

export function RowsCard({
  kind,
  title,
  rows,
}: {
  kind: 'meta' | 'section' | 'summary';
  title: string;
  rows: SummaryRow[];
}) {
  // Without this an empty list would print a bare title. Labels serve as keys below, so they
  // should differ within one card.
  if (rows.length === 0) return null;
  return (
    <Card kind={kind} title={title}>
      {rows.map((row) => (
        <div key={row.label} class={`doc-${kind}-row${row.emphasis ? ' is-emphasis' : ''}`}>
          <span class={`doc-${kind}-label`}>{row.label}</span> <span class={`doc-${kind}-value`}>{row.value}</span>
        </div>
      ))}
    </Card>
  );
}

function PartyCard({ label, name, lines = [] }: Counterparty) {
  // Lines without a name still get a card, with a dash in the name's place.
  if (!name && lines.length === 0) return null;
  return (
    <Card kind="party" title={label || 'Counterparty'}>
      <div class="doc-party-name">{name || '—'}</div>
      {lines.map((line) => (
        <div key={line} class="doc-party-line">
          {line}
        </div>
      ))}
    </Card>
  );
}

/** Who the document is for, where it goes, and its dates and references. */
export function OpeningCards({ model, metaRows }: { model: DocumentData; metaRows: PrintRow[] }) {
  // A model without a counterparty spreads nothing here, and `PartyCard` then draws nothing.
  return (
    <div class="doc-opening">
      <PartyCard {...model.counterparty} />
      {model.deliveryAddress && (
        <Card kind="delivery" title="Deliver To">
          <div class="doc-note-text">{model.deliveryAddress}</div>
        </Card>
      )}
      <RowsCard kind="meta" title="Document Details" rows={metaRows} />
    </div>
  );
}

export function DetailSections({ sections = [] }: { sections?: DetailSection[] }) {
  // Avoids an empty wrapper. A section that has no rows is dropped later, by `RowsCard`.
  if (sections.length === 0) return null;
  return (
    <div class="doc-sections">
      {sections.map((section) => (
        <RowsCard key={section.title} kind="section" {...section} />
      ))}
    </div>
  );
}
