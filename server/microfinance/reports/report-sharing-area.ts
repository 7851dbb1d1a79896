import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { emailAddress, requiredName, shortText } from '#contract/field-shapes.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import type { AccessLogEntry, MailedCell } from '#contract/microfinance/reports/report-requests.ts';
import { clamp } from '#contract/numbers.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { LENDING_MESSAGES } from '../client-messages.ts';
import { loans } from '../loans/loan-records.ts';
import { clients } from '../records.ts';

const MOST_ENTRIES = 200;

const accessLog = defineCollection<AccessLogEntry & { entryId: string; detail: object }, 'entryId'>({
  name: 'mf-report-access',
  module: 'microfinance',
  noun: 'report use',
  idField: 'entryId',
});

const use = v.object({
  reportId: requiredName(),
  action: requiredName(),
  detail: v.record(shortText, v.optional(shortText)),
});

const cellRows = v.array(v.array(v.union([v.string(), v.number()])));
const table = { columns: v.array(v.string()), rows: cellRows };
const letter = { title: requiredName(), to: emailAddress };

const mailedReport = v.object({
  ...letter,
  ...table,
  summary: cellRows,
  sheets: v.array(v.object({ ...table, name: v.string() })),
});

const mailedForm = v.object({
  ...letter,
  client: v.object({ clientId: v.string() }),
  loan: v.nullish(v.object({ loanId: v.string() })),
});

const asLines = (rows: MailedCell[][], between = ' | ') => rows.map((row) => row.join(between)).join('\n');

function mail(context: MemberContext, { to, title }: { to: string; title: string }, paragraphs: string[]) {
  const text = [title, ...paragraphs].filter(Boolean).join('\n\n');
  dispatchMessage(context, { channel: 'email', to, subject: title, text }, { messageGroup: LENDING_MESSAGES });
  return { sent: true };
}

function mailReport(context: MemberContext, report: v.InferOutput<typeof mailedReport>) {
  return mail(context, report, [
    asLines(report.summary, ': '),
    asLines([report.columns, ...report.rows]),
    ...report.sheets.map(({ name, columns, rows }) => asLines([[name], columns, ...rows])),
  ]);
}

/** What it says of the client and the loan comes from the records, never from the request. */
function mailForm(context: MemberContext, form: v.InferOutput<typeof mailedForm>) {
  const client = getInScope(context, clients, form.client.clientId);
  const loan = form.loan && getInScope(context, loans, form.loan.loanId);
  const facts: MailedCell[][] = [
    ['Client', clientDisplayName(client)],
    ['Client #', client.clientNumber],
    ['Phone', client.phoneNumber],
  ];
  if (loan) facts.push(['Loan #', loan.loanNumber], ['Product', loan.productName], ['Principal', loan.principalAmount]);
  return mail(context, form, [asLines(facts, ': ')]);
}

export const reportSharingArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/reports/access-log', { permission: lending.right('view_history') }, (context) => ({
      entries: accessLog.latest(
        context,
        clamp(Math.trunc(Number(context.query.limit)) || MOST_ENTRIES, 1, MOST_ENTRIES),
      ),
    })),
    serve('POST /mf/reports/access-log', { body: use }, (context) => {
      const { userId, member, body } = context;
      return accessLog.insert(context, { ...body, at: now().toISOString(), userId, userEmail: member.email });
    }),
    serve('POST /mf/reports/email', { body: mailedReport, permission: lending.right('open:reports') }, (context) =>
      mailReport(context, context.body),
    ),
    serve('POST /mf/forms/email', { body: mailedForm, permission: lending.right('open:clients') }, (context) =>
      mailForm(context, context.body),
    ),
  ],
});
