/*
 * Tries out printing, sealing and messaging with the sample documents and one made-up person. The
 * print buttons hand a sample straight to the print functions. Designing a seal and mailing an
 * invoice first load company details, and their windows open once these have arrived.
 */
import { openDocMail, openMarketing, openPerson } from '#documents/document-mail.ts';
import { openHtmlDocument, openPayslip } from '#documents/document-print.ts';
import { loadTenantContext } from '#documents/letterhead/tenant-context.ts';
import { loadCompanyIdentity, senderApi } from '#documents/mail/sender-api.ts';
import { openSealStudio, saveToTenant } from '#documents/seal-studio.ts';
import { sendDocument } from '#documents/send-progress.ts';
import { openSmsHistory } from '#documents/sms-history.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { sampleDeliveryNote, sampleInvoice, samplePayslip } from '../samples/sample-documents.ts';

/**
 * Used whole for a personal message, with `smsOn` switched off for a marketing message, and by
 * phone and name for the SMS history.
 */
const PERSON = {
  name: 'Mzee Mrisho',
  email: 'mrisho@example.test',
  phone: '0754310220',
  messageGroup: 'accounting-customer-message',
};

/**
 * The profile and the current seal are loaded first, because the studio starts from them; if
 * loading fails, it does not open.
 */
async function designSeal() {
  const { profile, settings } = await loadTenantContext();
  await openSealStudio({
    profile,
    spec: settings.sealSpec,
    // The image and its spec are saved together, so the stored picture keeps the settings it was
    // drawn from.
    onSave: (dataUrl, spec) => runRequest({ request: () => saveToTenant({ dataUrl, spec }), success: 'Seal saved.' }),
  });
}

/** Sends the stored invoice that the address names: `&invoice=` and its id. */
async function mailInvoice() {
  // With `?invoice=abc` in the address this is `abc`; without that parameter it is an empty
  // string.
  const documentId = new URLSearchParams(location.search).get('invoice') ?? '';
  // Reference, amount and due date come from the sample, so the dialog shows INV-2026-0042
  // whichever id the address names.
  const { referenceNumber: ref, totalText: amount, dueDate: date } = sampleInvoice();
  await openDocMail({
    ...(await loadCompanyIdentity()),
    docType: 'invoice',
    ref,
    amount,
    date,
    smsOn: true,
    waOn: true,
    senderApi,
    // `fields` is spread last, so a field named `documentType` or `documentId` would replace the
    // value set before it.
    send: (fields, channels) =>
      sendDocument({ documentType: 'invoice', documentId, ...fields }, { title: `Invoice ${ref}`, channels }),
  });
}

/**
 * The sample has two lines, so 250 repeats make the invoice of 500 lines. It is built at the
 * click, not while the page is drawn.
 */
export function Showcase() {
  return (
    <>
      <Card title="Printing" description="On the letterhead and templates of the company that is signed in.">
        <Row>
          <Button onClick={() => openHtmlDocument(sampleInvoice())}>Invoice</Button>
          <Button onClick={() => openHtmlDocument(sampleInvoice(250))}>Invoice of 500 lines</Button>
          <Button onClick={() => openHtmlDocument(sampleDeliveryNote)}>Delivery note</Button>
          <Button onClick={() => openPayslip(samplePayslip)}>Payslip</Button>
          <Button onClick={designSeal}>Seal studio</Button>
        </Row>
      </Card>
      <Card title="Messages">
        <Row>
          <Button onClick={mailInvoice}>Send an invoice</Button>
          <Button onClick={() => openPerson(PERSON)}>Message a person</Button>
          <Button onClick={() => openMarketing({ ...PERSON, smsOn: false })}>Marketing message</Button>
          <Button onClick={() => openSmsHistory(PERSON.phone, { contactName: PERSON.name })}>SMS history</Button>
        </Row>
      </Card>
    </>
  );
}
