/*
 * Exercises the filing, upload, signature and document routes through the API of a test company
 * that each test creates for itself. Steps within a test build on the records left by earlier
 * ones, so their order matters. A refused request shows up as a rejected promise carrying its HTTP
 * status, and PDFs are checked by searching their raw text.
 */
import { expect, test } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import type { BusinessDocument } from '#contract/filing-pro/business-document.ts';
import { DOC_TYPES } from '#contract/filing-pro/document-types.ts';
import { TEMPLATES } from '#contract/filing-pro/letterhead-designs.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';

const API = '/api/filing-pro';

test('a filing due today is upcoming, and once filed moves only forward', async () => {
  const { api } = await testCompany();
  const { filingId } = await api.post<{ filingId: string }>(`${API}/filings`, { filingType: 'VAT', dueDate: today() });
  const filing = `${API}/filings/${filingId}`;
  // Due today still counts as upcoming, with zero days left, and not as overdue.
  expect(await api.get(`${API}/summary`)).toMatchObject({ upcoming: 1, overdue: 0, nextDeadlineDays: 0 });

  // A filing cannot jump to accepted; it has to be submitted first.
  await expect(api.patch(`${filing}/status`, { status: 'accepted' })).rejects.toMatchObject({ status: 409 });
  // A filing date in the future is refused as bad input, and the filing stays open for the valid
  // step below.
  await expect(
    api.patch(`${filing}/status`, { status: 'submitted', filedOn: addDays(today(), 1) }),
  ).rejects.toMatchObject({ status: 400 });
  await api.patch(`${filing}/status`, { status: 'submitted' });
  expect(await api.get(`${API}/summary`)).toMatchObject({ upcoming: 0, filed: 1, onTimePercent: 100 });
  await expect(api.delete(filing)).rejects.toMatchObject({ status: 409 });
});

test('uploads are checked, and a law firm may only list them', async () => {
  const company = await testCompany();
  const upload = (fileName: string, text: string) =>
    company.api.post<{ docId: string }>(`${API}/uploaded-docs`, { fileName, fileData: btoa(text) });
  await expect(upload('run.exe', 'MZ')).rejects.toMatchObject({ status: 415 });
  // The name alone would pass, so this shows that the content is checked as well.
  await expect(upload('page.pdf', '<html>')).rejects.toMatchObject({ status: 415 });
  const { docId } = await upload('licence.pdf', '%PDF-1.4');

  const lawyer = company.addMember({ roles: ['cashier'], moduleAccess: ['attorneys'] });
  // The usage of 8 is the size of "%PDF-1.4" in bytes.
  expect(await lawyer.api.get(`${API}/uploaded-docs`)).toMatchObject({ docs: [{ docId }], usage: 8 });
  await expect(lawyer.api.delete(`${API}/uploaded-docs/${docId}`)).rejects.toMatchObject({ status: 403 });
});

test('a stored file picked for a case outlives its upload', async () => {
  const { api } = await testCompany();
  const fileData = btoa('a,b');
  const { docId } = await api.post<{ docId: string }>(`${API}/uploaded-docs`, { fileName: 'shares.csv', fileData });
  const { clientId } = await api.post<{ clientId: string }>('/api/attorneys/clients', {
    displayName: 'Asha',
    clientKind: 'person',
  });
  const { matterId } = await api.post<{ matterId: string }>('/api/attorneys/matters', {
    clientId,
    title: 'Asha v Juma',
  });
  const link = { title: 'Shares', category: 'other', filingProFileId: docId };
  const { documentId } = await api.post<{ documentId: string }>(`/api/attorneys/matters/${matterId}/documents`, link);
  // The upload is deleted before the case's file is read, so the last check passes only if the
  // case does not depend on the upload.
  await api.delete(`${API}/uploaded-docs/${docId}`);
  expect(await api.get(`/api/attorneys/documents/${documentId}/file`)).toMatchObject({ fileData });
});

test('a touched entry comes first, and large artwork is refused', async () => {
  const { api } = await testCompany();
  const add = (personName: string, signatureImage = '') =>
    api.post<{ signatureId: string }>(`${API}/signatures`, { kind: 'signatory', personName, signatureImage });
  const { signatureId } = await add('Asha');
  await add('Juma');
  // Touched after Juma was added, which makes Asha's the latest entry.
  await api.post(`${API}/signatures/${signatureId}/touch`);
  expect(await api.get(`${API}/signatures?kind=signatory&q=`)).toMatchObject({
    signatures: [{ personName: 'Asha' }, { personName: 'Juma' }],
  });
  // 700,000 base64 characters stand for 525,000 bytes.
  await expect(add('Neema', `data:image/png;base64,${'A'.repeat(700_000)}`)).rejects.toMatchObject({ status: 413 });
});

test('every type and design makes a PDF, and a sent document is final and costs its SMS', async () => {
  const { api, context } = await testCompany();
  // The logo is a web address and not image data, and every PDF below has to come out all the
  // same.
  const input = { company: { companyName: 'Kili Ltd', companyLogoUrl: 'https://example.com/logo.png' } };
  const { documentId } = await api.post<BusinessDocument>(`${API}/documents`, {
    documentType: 'reference_letter',
    templateDesign: 'modern',
    input,
  });
  const document = `${API}/documents/${documentId}`;
  const pdfText = async () => (await api.send('GET', `${document}/pdf`)).text();

  for (const [index, { key: templateDesign }] of TEMPLATES.entries()) {
    // The index wraps round when there are more designs than types. Every type gets its turn as
    // long as there are at least as many designs as types.
    const documentType = DOC_TYPES[index % DOC_TYPES.length]?.key;
    expect(await api.put(document, { documentType, templateDesign, input, regenerateText: true })).toMatchObject({
      documentType,
      templateDesign,
    });
    expect(await pdfText()).toContain('Kili Ltd');
  }
  // At the sheet's 5.4 mm a line, 90 lines need 486 mm. The first page offers 218 and the second
  // 246, together 464, so the text runs on to a third page.
  await api.patch(`${document}/text`, { text: 'A line.\n'.repeat(90) });
  expect(await pdfText()).toContain('3/3');

  const send = { recipientEmail: 'bank@example.com', recipientPhone: '0712345678', sendSms: true };
  smsAccount.merge(context, { balance: 1 });
  // The awaits run one after the other: the first send spends the only SMS credit, and the second
  // still succeeds as a request but reports its SMS as failed.
  const outcomes = [await api.post(`${document}/send`, send), await api.post(`${document}/send`, send)];
  expect(outcomes).toMatchObject(['sent', 'failed'].map((status) => ({ results: { sms: { status } } })));
  expect(smsAccount.read(context).balance).toBe(0);
  await expect(api.delete(document)).rejects.toMatchObject({ status: 409 });
});

test('an affidavit is signed by whoever swears it, and leaves room for where and when', async () => {
  const { api } = await testCompany();
  const make = async (input: object) => {
    const order = { documentType: 'affidavit_deed_poll', templateDesign: 'modern', input };
    const { documentId } = await api.post<BusinessDocument>(`${API}/documents`, order);
    return (await api.send('GET', `${API}/documents/${documentId}/pdf`)).text();
  };
  // Both lines already open with their own "That" or "Kwamba", one also with a number. The PDF
  // must not repeat these after its own THAT.
  const details = {
    deponentName: 'Amina Hassan',
    deponentAddress: 'Arusha',
    declarationText: '1. That I lost my card\nKwamba sijaipata',
  };
  const director = { signatories: [{ name: 'Juma Kweka', title: 'Director' }] };
  const body = 'I, Amina Hassan, an adult of Arusha, declare that I lost my card.';
  // The second document gives no details and names a director as signatory, so the deponent's name
  // can only come from the body.
  for (const pdf of [await make({ details }), await make({ body, signatory: director })]) {
    // PDF strings are written in parentheses, so the escaped ones match a name and a role drawn as
    // lines of their own. The underscores are the blanks for place and day.
    expect(pdf).toMatch(/\(Amina Hassan\)[^]*\(Deponent\)[^]*Sworn at _+ this _+ day of[^]*BEFORE ME/u);
    expect(pdf).not.toMatch(/Authorized signatory|Juma Kweka|THAT (That|Kwamba|1)/u);
  }
});
