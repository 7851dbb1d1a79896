/*
 * Supplies the shared list of business documents and the wording used to present them. Titles are
 * worked out from what was entered in the document before its stored title is considered, so
 * entries in a list can be told apart by recipient and subject.
 */
import type { BusinessDocument, DocumentInput } from '#contract/filing-pro/business-document.ts';
import { documentTypeOf } from '#contract/filing-pro/document-types.ts';
import { findDesign } from '#contract/filing-pro/letterhead-designs.ts';
import { lang } from '#core/language.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { filingData } from '../filings/filing-data.ts';

const LONGEST_SUBJECT = 90;

export const documents = filingData.list('GET /filing-pro/documents', 'documents');

export const nameOf = ({ name, nameSw }: { name: string; nameSw: string }) => lang(name, nameSw);
export const designName = (key = '') => findDesign(key)?.name ?? key;

export function typeName(key: string): string {
  const type = documentTypeOf(key);
  return type ? nameOf(type) : key;
}

function subjectOf({ aiGeneratedHeading, subject, meeting, loan, legalDeclaration }: DocumentInput): string {
  const { newName, declarationText } = legalDeclaration ?? {};
  const candidates = [
    aiGeneratedHeading,
    subject?.subject,
    subject?.purpose,
    meeting?.resolutionTitle,
    loan?.purpose,
    loan?.projectActivity,
    newName && `Name change to ${newName}`,
    declarationText,
  ];
  // The first non-empty candidate wins, so the order above is the ranking. Line breaks and runs of
  // spaces collapse to keep the title on one line.
  const text = (candidates.find(Boolean) ?? '').trim().replaceAll(/\s+/gu, ' ');
  return text.length > LONGEST_SUBJECT ? `${text.slice(0, LONGEST_SUBJECT - 3)}…` : text;
}

export function displayTitle({
  input = {},
  title,
  documentType,
  referenceNumber,
  documentId,
}: BusinessDocument): string {
  const subject = subjectOf(input);
  const recipient = input.recipient?.institution || input.loan?.lenderName;
  if (subject) return recipient ? `${recipient} — ${subject}` : subject;
  // Reached only without a subject; the document id comes last so that a title is still found.
  return (
    title || typeName(documentType).replace('Application ', '').replace('Board ', '') || referenceNumber || documentId
  );
}

/** The part of a body around the query's first hit, else its opening. */
export function excerptOf(body: string, query: string): string {
  // A hit at 300 for a five-letter query shows characters 180 to 705, with an ellipsis at each cut
  // end. Without a hit the first 520 characters are shown.
  const hit = query ? body.toLowerCase().indexOf(query.toLowerCase()) : -1;
  const start = Math.max(0, hit - 120);
  const end = hit < 0 ? 520 : hit + query.length + 400;
  return `${start > 0 ? '…' : ''}${body.slice(start, end)}${end < body.length ? '…' : ''}`;
}

/**
 * Imported on demand: the detail dialog itself imports this module, so a static import would form
 * a cycle.
 */
export const showDocument = async (document: BusinessDocument) =>
  void (await forDialog(import('./document-detail.tsx')))?.openDocumentDetail(document);
