/*
 * Times typing in the search of 2,000 documents, which are generated here and served in place of
 * the API's list.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { slowProcessor, timeTyping } from './measure.ts';

/**
 * The word that tells the texts apart, such as Mkataba12, comes after 25 repeated sentences, so a
 * match lies at the very end of a long text.
 */
const documents = Array.from({ length: 2000 }, (_, index) => ({
  documentId: `document-${index}`,
  documentType: 'general_corporate_letter',
  templateDesign: 'modern',
  status: 'draft',
  referenceNumber: `LTR/2026/${index}`,
  createdAt: '2026-03-05T09:00:00.000Z',
  input: { recipient: { institution: `Benki ${index}` }, subject: { subject: 'Request for a statement' } },
  generatedText: `${'We write with reference to the heading above. '.repeat(25)} Mkataba${index}.`,
}));

test('searching 2,000 documents, on a slow processor', async ({ page, company: _company }) => {
  // The pattern needs a question mark, so it answers the list with a query, not the path of a
  // single document.
  await page.route(/\/api\/filing-pro\/documents\?/u, (route) => route.fulfill({ json: { documents } }));
  await page.goto('/filing-pro/?tab=documents');
  const main = page.getByRole('main');
  await expect(main.getByText('Benki').first()).toBeVisible();
  await main.getByRole('searchbox').focus();
  await slowProcessor(page);
  await timeTyping(page, 'Keystroke in the search of documents', 'mkataba12');
});
