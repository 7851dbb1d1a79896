/*
 * Draws a business document as a PDF on the company's letterhead. documentPdf is the entry and
 * works from top to bottom: reference and date, addressee, heading, body, then signature cards
 * and, for sworn documents, the commissioner's part. The sheet keeps the current position, so the
 * order of the calls is the order on the page; reserve hands out a vertical position and
 * keepTogether is called ahead of parts that belong on one page. Pictures come through a reader
 * bound to the tenant's context, and one that cannot be read is left out.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import {
  administratorEmail,
  type BusinessDocument,
  deponentOf,
  type DocumentInput,
  officialEmail,
  type Signer,
} from '#contract/filing-pro/business-document.ts';
import { isLetter, needsAttendees, needsWitness } from '#contract/filing-pro/document-types.ts';
import { letterheadOf } from '#contract/filing-pro/letterhead-designs.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readStoredFile } from '#server/platform/files.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { longDate, writeDocument } from './document-texts.ts';
import { createSheet, LEFT, type Masthead, MUTED, RIGHT, type Sheet } from './letterhead-sheet.ts';

/**
 * A card's lowest text sits 26.5 below its top, which leaves 5.5 before the next row. Its name and
 * title are fitted to 54, four less than the card's width, which keeps neighbours apart.
 */
const CARD_HEIGHT = 32;
const CARD_WIDTH = 58;

/** A court asks where and when. It is filled in by hand, before the commissioner. */
const SWORN = `Sworn at ${'_'.repeat(26)} this ${'_'.repeat(8)} day of ${'_'.repeat(24)}`;

type ReadPicture = (address: string | undefined) => Uint8Array | undefined;

/** A picture comes inline or from the company's own files. No other address is ever fetched. */
function readPicture(context: TenantContext, address = ''): Uint8Array | undefined {
  const inline = /^data:image\/\w+;base64,(.+)$/u.exec(address)?.[1];
  if (inline) return new Uint8Array(Buffer.from(inline, 'base64'));
  // Only the last segment of the address is used, and the pattern allows no slash in it, so a
  // stored name cannot point into another folder. Whatever stands before /api/media/ is ignored.
  const storedName = /\/api\/media\/([\w.]+)$/u.exec(address)?.[1];
  try {
    return storedName ? readStoredFile(context, storedName) : undefined;
  } catch (error) {
    // A refused file costs the document its picture, not the whole PDF. Other errors are real
    // failures and go on to the caller.
    if (error instanceof Refusal) return undefined;
    throw error;
  }
}

/**
 * Each value is taken from the document's own company first and from the tenant's settings second.
 * The `||` matters: a field left as an empty string also falls through, which `??` would not
 * allow.
 */
function mastheadOf(context: TenantContext, { input = {}, referenceNumber = '' }: BusinessDocument): Masthead {
  const settings = readSettings(context);
  const { company = {} } = input;
  const address = company.companyAddress || settings.address || '';
  const further = [company.companyPoBox && `P.O. Box ${company.companyPoBox}`, company.companyCity];
  // Looks for the bare box number, as an address may write the words before it differently. With
  // box 123 and city Dodoma, "Plot 5, Box 123, Dodoma" gains nothing, while "Plot 5" becomes "Plot
  // 5, P.O. Box 123, Dodoma".
  const isStated = (part: string) => address.includes(part.replace('P.O. Box ', ''));
  const place = [address, ...further.filter((part) => part && !isStated(part))].filter(Boolean).join(', ');
  const website = company.companyWebsite || settings.website;
  // The member list is consulted only when neither the document nor the settings hold an email.
  const email = company.companyEmail || settings.email || administratorEmail(members.list(context));
  return {
    name: company.companyName || settings.companyName || '',
    logo: readPicture(context, company.companyLogoUrl || settings.logoUrl),
    addressLine: [place, vxTaxIdLine('TIN', company.companyTin || settings.tin)].filter(Boolean).join('  ·  '),
    contacts: [company.companyPhone || settings.phone, officialEmail(website, email), website].flatMap(
      (contact) => contact || [],
    ),
    headerText: input.headerText ?? '',
    footerText: input.footerText ?? '',
    reference: referenceNumber,
  };
}

/**
 * A block typed as a whole wins over the separate fields. With nothing filled in the result is an
 * empty string, which documentPdf uses to skip the addressee.
 */
function addressBlock({ recipient = {} }: DocumentInput): string {
  const { rawBlock, title, institution, branch, address } = recipient;
  return rawBlock || [title, institution, branch, address].filter(Boolean).join('\n');
}

function drawCard(sheet: Sheet, signer: Signer, [x, y]: [number, number], read: ReadPicture) {
  sheet.picture(read(signer.signatureImage), [x, y], 44, 16);
  sheet.rule(x, x + 50, y + 17);
  sheet.text(signer.name, x, y + 22, { bold: true, fit: 54 });
  sheet.text(signer.title ?? '', x, y + 26.5, { size: 9, colour: MUTED, fit: 54 });
}

/** Those named; else the directors present, for a resolution; else one card to sign by hand. */
function signersOf({ documentType, generatedText }: BusinessDocument, input: DocumentInput): Signer[] {
  const { signatory, meeting } = input;
  // Comes before the named signatories on purpose of order: a document that needs a witness is
  // signed by its deponent alone, even if signatories are filled in.
  if (needsWitness(documentType)) return [deponentOf(input, generatedText)];
  if (signatory?.signatories?.length) return signatory.signatories;
  const directors = meeting?.directorsPresent?.map((name) => ({ name, title: 'Director' })) ?? [];
  return directors.length > 0 ? directors : [{ name: 'Authorized signatory' }];
}

function drawSignatures(sheet: Sheet, cards: Signer[], seal: string | undefined, read: ReadPicture) {
  // Three cards to a row, with space reserved row by row, so a long list can continue on another
  // page. Seven signers make rows of three, three and one. The seal goes on the first row only,
  // after its cards, and overlaps the first of them.
  for (let first = 0; first < cards.length; first += 3) {
    const top = sheet.reserve(CARD_HEIGHT);
    for (const [place, signer] of cards.slice(first, first + 3).entries()) {
      drawCard(sheet, signer, [LEFT + place * CARD_WIDTH, top], read);
    }
    if (first === 0) sheet.picture(read(seal), [LEFT + 34, top - 4], 26, 26);
  }
}

function drawWitness(sheet: Sheet, { witness }: DocumentInput, read: ReadPicture) {
  // Asked for before anything is drawn, so that the oath, the card, the seal and the address stay
  // on one page. Without witness details the card has an empty name above the commissioner's
  // title, to be completed by hand.
  sheet.keepTogether(CARD_HEIGHT + 30);
  sheet.reserve(5);
  sheet.paragraph(SWORN);
  sheet.paragraph('BEFORE ME:', { bold: true }, 0);
  const top = sheet.reserve(CARD_HEIGHT);
  drawCard(sheet, witness ?? { name: '', title: 'Commissioner for Oaths' }, [LEFT, top], read);
  sheet.picture(read(witness?.sealImage), [LEFT + CARD_WIDTH, top - 2], 30, 30);
  sheet.paragraph(witness?.postalAddress ?? '', { size: 9, colour: MUTED });
}

export function documentPdf(context: TenantContext, document: BusinessDocument): Uint8Array<ArrayBuffer> {
  const { documentType, input = {} } = document;
  const settings = readSettings(context);
  const letterhead = letterheadOf(document.templateDesign, settings.brandColor);
  const masthead = mastheadOf(context, document);
  const sheet = createSheet(letterhead, masthead);
  const read: ReadPicture = (address) => readPicture(context, address);
  const letter = isLetter(documentType);

  const top = sheet.reserve(10);
  sheet.text(`Our Ref: ${masthead.reference}`, LEFT, top, { colour: letterhead.accent, size: 9.5 });
  sheet.text(longDate(calendarDay(document.createdAt)), RIGHT, top, { align: 'right', size: 9.5 });
  if (!needsAttendees(documentType) && addressBlock(input)) sheet.paragraph(addressBlock(input), {}, 4);
  if (letter) sheet.paragraph('Dear Sir/Madam,');
  // A heading may already begin with "RE:" in any case, so that is removed before a letter gets
  // its own: "Re: Loan" becomes "RE: Loan", not "RE: Re: Loan". Other documents lose the prefix
  // altogether.
  const heading = `${letter ? 'RE: ' : ''}${writeDocument(documentType, input).heading.replace(/^RE:\s*/iu, '')}`;
  sheet.paragraph(heading, { bold: true, size: 11.5, align: 'center', colour: letterhead.accent });

  if (needsAttendees(documentType)) {
    const { resolutionType, directorsPresent = [] } = input.meeting ?? {};
    if (resolutionType) sheet.paragraph(resolutionType, { align: 'center', colour: MUTED });
    if (directorsPresent.length > 0) sheet.paragraph('Directors present', { bold: true }, 0);
    sheet.paragraph(directorsPresent.map((name, index) => `${index + 1}. ${name}`).join('\n'));
  }
  // Blank lines separate paragraphs, matching the way writeDocument joins them; a single line
  // break stays inside its paragraph.
  for (const paragraph of (document.generatedText ?? '').split(/\n{2,}/u)) {
    // Matches the closing line that resolution writes in document-texts.ts. If that wording
    // changes, this test stops matching and the line can end up on a different page from the
    // signatures.
    if (paragraph.startsWith('Signed by the Directors')) sheet.keepTogether(CARD_HEIGHT + 12);
    sheet.paragraph(paragraph);
  }
  if (letter) {
    sheet.keepTogether(CARD_HEIGHT + 14);
    sheet.paragraph(`Yours faithfully,\nFor ${masthead.name}`, {}, 0);
  }
  // For the seal the settings come first and the document's company second, the reverse of the
  // masthead's order.
  drawSignatures(sheet, signersOf(document, input), settings.sealImageUrl || input.company?.companySealUrl, read);
  if (needsWitness(documentType)) drawWitness(sheet, input, read);
  return sheet.finish();
}
