/*
 * Lays out printed pages whose labels stand in Swahili and English together. The small components
 * are the building blocks of a body: rows of label and value, tables with columns of figures, and
 * a signature card. `renderBilingualPage` takes the finished body, sets the letterhead, heading
 * and subtitle above it and returns the page as a string. Nothing is kept between calls.
 */
import type { ComponentChildren } from 'preact';
import { CompanyBrand, companyRows } from '#documents/layouts/letterhead.tsx';
import { renderPrintPage } from '#documents/layouts/print-page.tsx';
import { type OptionalItems, present } from '#ui/present.ts';
import type { Seller } from './seller.ts';
import blockStyles from '#documents/layouts/blocks.css?inline';
import designStyles from '#documents/layouts/designs.css?inline';
import pageStyles from './bilingual-page.css?inline';

/** Printed labels carry both languages, Swahili first. */
export function both(swahili: string, english: string) {
  return (
    <>
      <span lang="sw">{swahili}</span> <span class="english">/ {english}</span>
    </>
  );
}

type Pair = [label: ComponentChildren, value: ComponentChildren, emphasis?: 'strong'];

/**
 * Callers may write a row as `condition && [label, value]`. `present` has to drop the falsy ones
 * before the tuple is taken apart. The third item becomes the class of the row.
 */
export function Pairs({ rows }: { rows: OptionalItems<Pair> }) {
  return (
    <table class="pairs">
      <tbody>
        {present(rows).map(([label, value, emphasis]) => (
          <tr class={emphasis}>
            <th scope="row">{label}</th>
            <td>{value}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

interface ListingProps {
  headers: ComponentChildren[];
  rows: ComponentChildren[][];
  /** The place of the first column of amounts. */
  figuresFrom: number;
}

export function Listing({ headers, rows, figuresFrom }: ListingProps) {
  // Places count from 0 and the mark runs to the last column: with five columns and `figuresFrom`
  // 2, places 2, 3 and 4 are figures.
  const look = (place: number) => (place >= figuresFrom ? 'is-figure' : undefined);
  return (
    <table class="doc-table">
      <thead>
        <tr>
          {headers.map((header, place) => (
            <th class={look(place)}>{header}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((cells) => (
          <tr>
            {cells.map((cell, place) => (
              <td class={look(place)}>{cell}</td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}

interface SignatureProps {
  title: ComponentChildren;
  /** The signature, and the seal beside it. */
  pictures: string[];
  name?: string;
  date?: string;
}

export function SignatureBlock({ title, pictures, name, date }: SignatureProps) {
  // An empty picture address gives no image. A missing or empty name or date prints a row of dots,
  // which can be filled in by hand.
  return (
    <div class="seller-signature doc-signature-card">
      <div class="doc-signature-line">{pictures.map((picture) => picture && <img src={picture} alt="" />)}</div>
      <strong>{title}</strong>
      <div>{name || '.'.repeat(42)}</div>
      <div class="doc-signature-hint">
        {both('Tarehe', 'Date')}: {date || '.'.repeat(20)}
      </div>
    </div>
  );
}

export function SellerSignature({ seller, date }: { seller: Seller; date: string }) {
  // The order is the order on paper: signature first, then seal.
  const pictures = [seller.signatureUrl, seller.sealUrl];
  return (
    <SignatureBlock
      title={both('Kwa niaba ya Muuzaji', 'For the Seller')}
      pictures={pictures}
      name={seller.signatureName}
      date={date}
    />
  );
}

interface BilingualPage {
  seller: Seller;
  branchName?: string;
  title: string;
  heading: ComponentChildren;
  subtitle: ComponentChildren;
  body: ComponentChildren;
}

export function renderBilingualPage({ seller, branchName, title, heading, subtitle, body }: BilingualPage): string {
  // The branch is added after these rows in a new array, and `rows` itself stays as it was built.
  const rows = companyRows(seller, { includeTin: true, includeVrn: true }, Infinity);
  const content = (
    <article class="bilingual" data-design="modern">
      <header class="doc-header">
        <CompanyBrand profile={seller} withLogo rows={branchName ? [...rows, `Tawi / Branch: ${branchName}`] : rows} />
      </header>
      <h1>{heading}</h1>
      <p class="subtitle">{subtitle}</p>
      {body}
    </article>
  );
  // `?inline` makes the imports strings of CSS, so they can be joined. The page's own styles come
  // last and win over shared rules of equal weight.
  const styles = blockStyles + designStyles + pageStyles;
  return renderPrintPage({ title, accent: seller.brandColor, styles, content });
}
