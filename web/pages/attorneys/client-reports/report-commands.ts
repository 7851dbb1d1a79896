/*
 * Holds the operations on an existing client report: preview, email, WhatsApp, publishing, portal
 * visibility, download, upload of an edited file and deletion. `reportActions` arranges most of
 * them as a list of actions, and those that depend on the stored texts pass through
 * `ofSavedTexts`, which refuses while something is unsaved. Preview, email and download first
 * fetch an export through `withFile` and then work on that file. Email and WhatsApp also look up
 * the client's contact details before they ask anything.
 */
import { Download, Eye, EyeOff, Globe, Mail, MessageCircle, Trash2 } from 'lucide-preact';
import { type EngagementReport, isOnPortal } from '#contract/attorneys/client-reports/engagement-report.ts';
import { escapeHtml } from '#contract/escape-html.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { failureText, isNetworkFailure } from '#core/requests/request.ts';
import { hasUnsavedChanges } from '#core/unsaved-work.ts';
import { openDocMail } from '#documents/document-mail.ts';
import { VexlaDocViewer } from '#documents/document-viewer.ts';
import { VexlaSendProgress } from '#documents/send-progress.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { clients, firm } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';
import { clientName, clientsById } from '../labels/record-names.ts';
import { uploadInTurn } from '../stored-files.ts';
import { failedAs, periodInWords } from './report-terms.ts';

/**
 * Hands the file to `use` after a successful answer only. A failed export ends in an error toast,
 * so no viewer, mail window or save follows it.
 */
async function withFile({ reportId }: EngagementReport, format: 'pdf' | 'docx', use: (file: File) => unknown) {
  if (format === 'pdf') toast(lang('Preparing the PDF…', 'Inaandaa PDF…'), 'info');
  const fetched = await firm.call(`GET /attorneys/engagement-reports/:reportId/export.${format}`, {
    params: { reportId },
    as: 'file',
  });
  if (!fetched.ok) return toast(failureText(fetched, failedAs('Download failed', 'Imeshindwa kupakua')), 'error');
  const { data } = fetched;
  // A bare Blob has no name, yet callers read `file.name`, so it is wrapped in a File that keeps
  // its content type. Report r7 as docx becomes legal-service-report-r7.docx, while an answer that
  // is already a File keeps its own name.
  await use(
    data instanceof File ? data : new File([data], `legal-service-report-${reportId}.${format}`, { type: data.type }),
  );
}

/**
 * The client list is loaded first because the lookup in `clientsById` depends on it. The client's
 * record wins over the details kept in the report, and `||` rather than `??` lets an empty email
 * or phone in the record fall through to those details as well.
 */
async function contactOf({ clientId, clientDisplayName, v2 }: EngagementReport) {
  await clients.load();
  const client = clientsById.value.get(clientId);
  return {
    customerName: clientName(client) || shownName(clientDisplayName),
    email: client?.email || v2?.client?.email || '',
    phone: client?.phone || v2?.client?.phone || '',
  };
}

function coveringLetter(report: EngagementReport) {
  const period = periodInWords(report);
  const reference = report.v2?.reference;
  const opening = lang(
    'Please find attached our legal service report',
    'Tumeambatisha ripoti yetu ya huduma za kisheria',
  );
  const covers = lang(
    'It summarises the work done on your cases, where each case stands and the next dates.',
    'Inaeleza kazi iliyofanyika kwenye mashauri yako, hali ya kila shauri na tarehe zijazo.',
  );
  const closing = lang(
    'Should you need any clarification, please do not hesitate to contact us.',
    'Ukihitaji ufafanuzi wowote, tafadhali usisite kuwasiliana nasi.',
  );
  // The period goes into HTML here and is therefore escaped, while the subject below is plain text
  // and takes it as it is. An empty period leaves this part empty, and the opening then ends
  // directly with its full stop. With period March and reference R1, the English subject reads
  // "Legal Service Report: March (Ref: R1)".
  const during = period && ` ${lang('for', 'ya')} <b>${escapeHtml(period)}</b>`;
  return {
    subject: `${lang('Legal Service Report', 'Ripoti ya Huduma za Kisheria')}${period && `: ${period}`}${reference ? ` (Ref: ${reference})` : ''}`,
    bodyHtml: `<div>${opening}${during}. ${covers}</div><div><br></div><div>${closing}</div>`,
  };
}

/**
 * Expects the PDF to be fetched already, so the window opens with its attachment in place. If
 * `forDialog` yields no contact, nothing opens.
 */
async function emailReport(report: EngagementReport, pdf: File): Promise<void> {
  const contact = await forDialog(contactOf(report));
  if (!contact) return;
  const { reportId, v2, branding } = report;
  await openDocMail({
    ...coveringLetter(report),
    ...contact,
    messageOnly: true,
    docType: 'message',
    smsOn: false,
    waOn: false,
    waLabel: lang('WhatsApp (send the PDF)', 'WhatsApp (tuma PDF)'),
    companyName: v2?.letterhead?.legalName || v2?.letterhead?.companyName || branding?.firmName || '',
    files: [pdf],
    // `notifyChannels` is taken out so that it does not travel in the request body with the rest
    // of the letter. The channels to use arrive as the second argument and are sent under their
    // own name.
    send: ({ notifyChannels: _ticks, ...letter }, channels) =>
      VexlaSendProgress.open({
        title: letter.subject ?? '',
        channels,
        // Translates the result into the shape returned to the progress window: results per
        // channel on success, or no channels and an error. A network failure is passed as the code
        // 'network_error', other failures as readable text.
        async send() {
          const sent = await firm.call('POST /attorneys/engagement-reports/:reportId/send', {
            params: { reportId },
            body: { ...letter, channels },
          });
          return sent.ok
            ? { channels: sent.data.channelResults, error: null }
            : { channels: {}, error: isNetworkFailure(sent) ? 'network_error' : failureText(sent) };
        },
      }),
  });
}

async function whatsappReport(report: EngagementReport): Promise<void> {
  const contact = await forDialog(contactOf(report));
  if (!contact) return;
  const question = lang(
    'Send the report PDF on WhatsApp to this number:',
    'Tuma PDF ya ripoti kwa WhatsApp kwenda namba hii:',
  );
  await askAndSend({
    question,
    value: contact.phone,
    // `phone` is what `askAndSend` passes back, not `contact.phone`, which only fills in the
    // question beforehand. A number changed there is thus the one used.
    async request(phone) {
      const sent = await firm.call('POST /attorneys/engagement-reports/:reportId/send-whatsapp', {
        params: report,
        body: { phone },
        sends: true,
      });
      // The report lists a failed delivery too.
      if (!sent.ok) announceChanges('/attorneys/engagement-reports');
      return sent;
    },
    success: lang('Report PDF sent on WhatsApp', 'PDF ya ripoti imetumwa kwa WhatsApp'),
    failure: failedAs('WhatsApp not sent', 'WhatsApp haikutumwa'),
  });
}

/**
 * Saves no typed text itself. `portalAction` wraps it in `ofSavedTexts`, and another caller would
 * need a similar check.
 */
function publishReport(report: EngagementReport) {
  return runRequest({
    confirm: lang(
      'Publish this report? It will appear on the client portal. Nothing is sent: use Email or WhatsApp to send it.',
      'Chapisha ripoti hii? Itaonekana kwenye portal ya mteja. Hakuna kinachotumwa: tumia Barua pepe au WhatsApp kuituma.',
    ),
    request: () =>
      firm.call('POST /attorneys/engagement-reports/:reportId/transition', {
        params: report,
        body: { to: 'published' },
      }),
    success: lang(
      'Report published on the client portal. Nothing was sent.',
      'Ripoti imechapishwa kwenye portal ya mteja. Hakuna kilichotumwa.',
    ),
    failure: failedAs('Publish failed', 'Imeshindwa kuchapisha'),
  });
}

/**
 * Serves both directions: `clientVisible` is the value sent and also picks the question and the
 * success text. The name appears only in the question about showing, with a general word when the
 * report has none.
 */
function setVisible(report: EngagementReport, clientVisible: boolean) {
  const name = shownName(report.clientDisplayName) || lang('the client', 'mteja');
  return runRequest({
    confirm: clientVisible
      ? lang(
          `Show this report on the client portal of ${name}? Nothing is sent. They will see it when they open their portal.`,
          `Onyesha ripoti hii kwenye portal ya ${name}? Hakuna kinachotumwa. Ataiona akifungua portal yake.`,
        )
      : lang('Hide this report from the client portal?', 'Ficha ripoti hii kwenye portal ya mteja?'),
    request: () =>
      firm.call('POST /attorneys/engagement-reports/:reportId/visibility', { params: report, body: { clientVisible } }),
    success: clientVisible
      ? lang('Report is now visible on the client portal', 'Ripoti sasa inaonekana kwenye portal ya mteja')
      : lang('Report hidden from the client portal', 'Ripoti imefichwa kwenye portal ya mteja'),
    failure: failedAs('Could not change portal visibility', 'Imeshindwa kubadilisha mwonekano'),
  });
}

function deleteReport(report: EngagementReport) {
  return runRequest({
    confirm: lang(
      'Delete this report? It will also disappear from the client portal.',
      'Futa ripoti hii? Itaondoka pia kwenye portal ya mteja.',
    ),
    request: () => firm.call('DELETE /attorneys/engagement-reports/:reportId', { params: report }),
    success: lang('Report deleted', 'Ripoti imefutwa'),
    failure: failedAs('Could not delete', 'Imeshindwa kufuta'),
  });
}

export function uploadEdited(report: EngagementReport, files: File[]) {
  return runRequest({
    request: () =>
      uploadInTurn(files, (file, index) => {
        // `index` leads back to the chosen File, whose `type` is empty when the browser cannot
        // tell it, and such a file is sent as a PDF. `contentType` stands after the spread so that
        // it replaces any value of that name in `file`.
        const body = { ...file, contentType: files[index]?.type || 'application/pdf' };
        return firm.call('POST /attorneys/engagement-reports/:reportId/attachment', { params: report, body });
      }),
    success: lang('Edited file uploaded', 'Faili lililohaririwa limepakiwa'),
    failure: failedAs('Upload failed', 'Imeshindwa kupakia'),
  });
}

/**
 * Does not check for unsaved text. `reportActions` adds that check by wrapping it, while the
 * progress drawer saves the text first and then runs it.
 */
export function downloadAction(report: EngagementReport, format: 'pdf' | 'docx'): Action {
  return {
    label: `${WORDS.download()} ${format === 'pdf' ? 'PDF' : 'Word'}`,
    icon: Download,
    run: () => withFile(report, format, (file) => saveFile(file, file.name)),
  };
}

/**
 * Offers one action out of three: an unpublished report can be published, a published one hidden
 * if it is on the portal or shown if it is not. Only publishing waits for saved texts, as the
 * other two send nothing but a flag.
 */
function portalAction(report: EngagementReport): Action {
  if (report.status !== 'published')
    return ofSavedTexts({ label: lang('Publish', 'Chapisha'), icon: Globe, run: () => publishReport(report) });
  return isOnPortal(report)
    ? { label: lang('Hide from portal', 'Ficha kwenye portal'), icon: EyeOff, run: () => setVisible(report, false) }
    : { label: lang('Show on portal', 'Onyesha kwenye portal'), icon: Globe, run: () => setVisible(report, true) };
}

/** What goes out is made of the stored texts, without what is being typed beside it. */
function ofSavedTexts(action: Action): Action {
  const saveFirst = lang('Save the text first', 'Hifadhi maandishi kwanza');
  // The check runs at the click, not when the action is built, so text typed after the buttons
  // were drawn counts too.
  return { ...action, run: () => (hasUnsavedChanges() ? toast(saveFirst, 'warning') : action.run()) };
}

/**
 * The order is relied on elsewhere: the report drawer takes positions 1 to 3, which are email,
 * WhatsApp and the portal action, as buttons and removes the same three from its other actions. An
 * entry added or moved among the first four changes both places. Deleting skips the check for
 * unsaved text.
 */
export function reportActions(report: EngagementReport): Action[] {
  return [
    ofSavedTexts({
      label: lang('Preview PDF', 'Tazama PDF'),
      icon: Eye,
      run: () => withFile(report, 'pdf', (file) => VexlaDocViewer.openPdfBlob(file, file.name)),
    }),
    ofSavedTexts({
      label: WORDS.email(),
      icon: Mail,
      run: () => withFile(report, 'pdf', (file) => emailReport(report, file)),
    }),
    ofSavedTexts({ label: 'WhatsApp', icon: MessageCircle, run: () => whatsappReport(report) }),
    portalAction(report),
    ofSavedTexts(downloadAction(report, 'pdf')),
    ofSavedTexts(downloadAction(report, 'docx')),
    { label: WORDS.delete(), icon: Trash2, danger: true, run: () => deleteReport(report) },
  ];
}
