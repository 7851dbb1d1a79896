/*
 * Carries a form from its name to the finished output. `runForm` checks that the form exists and
 * may be opened, settles the client and the loan, gathers the facts, logs the access and hands the
 * paper to `deliver`. Each step can end the run early, either with a message or silently when the
 * user picks nothing.
 */
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { loadBranding } from '#features/microfinance/papers/branding.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { errorAndReason } from '../../lending-data.ts';
import { say } from '../catalogue/builders.ts';
import { deliver, type OutputAction } from '../preview.tsx';
import { pickClient, pickLoan } from '../record-picker.tsx';
import { mayOpenCategory } from '../report-access.ts';
import { loadReportData, logAccess, reportRequests, whilePreparing } from '../report-data.ts';
import type { RunContext } from '../run-report.ts';
import { formPaper } from './form-paper.tsx';
import type { FormDescriptor, FormFacts } from './form-parts.tsx';
import { loadFormRecord } from './form-record.ts';
import { findForm } from './registry.ts';

async function gatherFacts(clientId: string, loanId: string | undefined): Promise<FormFacts | undefined> {
  // Branding does not depend on the report data, so both load together. The record needs the data
  // and comes after; without data no message is raised here.
  const [branding, data] = await Promise.all([loadBranding(), loadReportData()]);
  const record = data && (await loadFormRecord(data, clientId, loanId));
  if (record?.ok) return { ...record.data, branding };
  if (record) toast(failureText(record, errorAndReason()), 'error');
  return undefined;
}

/**
 * The client and the loan go along in the request as they were loaded, and the title in the
 * language in use.
 */
function formSending({ id: formId, title }: FormDescriptor, { client, loan }: FormFacts) {
  return {
    request: (to: string) =>
      reportRequests.call('POST /mf/forms/email', { body: { formId, title: say(title), to, client, loan } }),
    failure: () => lang('Email failed.', 'Kushindwa.'),
  };
}

export async function runForm(id: string, action: OutputAction = 'preview', context: RunContext = {}): Promise<void> {
  const form = findForm(id);
  if (!form) return toast(lang('Form not found', 'Fomu haijapatikana'), 'error');
  if (!mayOpenCategory('forms'))
    return toast(lang('You do not have permission for this form.', 'Huna ruhusa.'), 'error');

  const clientId = context.clientId || (await pickClient());
  if (!clientId) return;
  // A loan given in the context is used even by forms that do not need one. The picker opens only
  // for forms that do, and choosing nothing there ends the run.
  const loanId = context.loanId || (form.requires && (await pickLoan(clientId)));
  if (form.requires && !loanId) return;
  const facts = await whilePreparing(lang('Preparing form…', 'Inaandaa…'), gatherFacts(clientId, loanId));
  if (!facts) return;

  const log = (done: string) => logAccess(`form.${form.id}`, done, { clientId, loanId });
  // Logged once the facts are there, so an abandoned or failed run leaves no entry. The action is
  // recorded as asked, 'email' included.
  log(action);
  const output = {
    paper: formPaper(form, facts),
    fileName: `${form.id}_${facts.client.clientNumber || clientId.slice(0, 6)}_${today()}.pdf`,
    // A download gets its own entry in addition to the one for the action.
    onDownloaded: () => log('export_pdf'),
    sending: formSending(form, facts),
  };
  // Asking for email opens the preview, and the output carries `sending` with it.
  await deliver(output, action === 'email' ? 'preview' : action);
}
