/*
 * Offers each kind of HR letter as a tile, and lists the employee's latest requests to HR below.
 * Clicking a tile opens a copy at once and, unless the portal is read-only, also files a helpdesk
 * case asking for the signed letter. The subject of that case is fixed English text from SUBJECTS,
 * which subjectText later matches to show the request in the reader's language.
 */
import { FileText } from 'lucide-preact';
import type { HelpdeskCase } from '#contract/hr-payroll/helpdesk-case.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card, Tile } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { letterKinds, openLetter, type LetterKind } from '../letters/open-letter.ts';
import { caseStatuses } from '../terms.ts';
import { employerOf, isReadOnly, loadPayslips, selfService, type PanelProps } from './portal-data.ts';

const REQUESTS_SHOWN = 5;

/**
 * The English wording is sent to the server and is also the key for finding the translation again.
 * Changing it leaves requests already stored under the old wording untranslated.
 */
const SUBJECTS: Record<LetterKind, [english: string, swahili: string]> = {
  salary: ['Salary letter request', 'Ombi la barua ya mshahara'],
  employment: ['Employment letter request', 'Ombi la barua ya ajira'],
};

/** A request is stored in English, whoever makes it. */
function subjectText(subject: string): string {
  // The match is exact. A subject that is in neither pair, such as one typed by hand, is shown as
  // it was stored.
  const words = Object.values(SUBJECTS).find(([english]) => english === subject);
  return words ? lang(...words) : subject;
}

function MyRequests({ cases }: { cases: HelpdeskCase[] }) {
  // With no requests the whole card is left out, heading included.
  if (cases.length === 0) return null;
  return (
    <Card title={lang('My requests', 'Maombi yangu')}>
      <ItemList>
        {cases.slice(0, REQUESTS_SHOWN).map(({ caseId, caseNumber, subject, status }) => (
          <Item
            key={caseId}
            title={subjectText(subject)}
            detail={caseNumber}
            trailing={<Badge tone={caseStatuses.look(status).tone}>{caseStatuses.label(status)}</Badge>}
          />
        ))}
      </ItemList>
    </Card>
  );
}

export function Documents({ me }: PanelProps) {
  const cases = selfService.useList('GET /hr-payroll/me/cases', 'cases?');
  const { run } = useSingleRun();

  // For 'salary' this files a medium-priority contract case with the subject "Salary letter
  // request" and the description "Please issue a salary letter for my records."
  const askHr = (kind: LetterKind) =>
    runRequest({
      request: () =>
        selfService.call('POST /hr-payroll/me/cases', {
          body: {
            category: 'contract',
            priority: 'medium',
            subject: SUBJECTS[kind][0],
            description: `Please issue a ${kind} letter for my records.`,
          },
        }),
      success: lang('Request sent to HR', 'Ombi limetumwa kwa HR'),
      failure: () => lang('Could not send request', 'Imeshindwa kutuma ombi'),
    });

  // Opens the letter without filing a case. The payslips are passed as a loader, not as data, so
  // this component does not fetch them itself.
  const view = (kind: LetterKind) =>
    openLetter(kind, { employee: me.employee, employer: employerOf(me), loadPayslips });
  // The copy and the request start together, so neither waits for the other, and run receives one
  // promise that covers both. In a read-only portal the second entry is undefined and only the
  // copy opens.
  const requestLetter = (kind: LetterKind) => Promise.all([view(kind), isReadOnly(me) ? undefined : askHr(kind)]);

  const description = isReadOnly(me)
    ? lang('Opens a copy', 'Hufungua nakala')
    : lang('Opens a copy now, and asks HR for the signed one', 'Hufungua nakala sasa, na kuiomba HR iliyosainiwa');

  // The two "only" buttons are drawn just for those who may write, because for a read-only reader
  // the tiles already do nothing more than open the copy.
  return (
    <>
      <Grid>
        {letterKinds.values.map((kind) => (
          <Tile
            key={kind}
            icon={FileText}
            title={letterKinds.label(kind)}
            description={description}
            onClick={() => run(() => requestLetter(kind))}
          />
        ))}
      </Grid>
      {!isReadOnly(me) && (
        <Row>
          <Button onClick={() => view('employment')}>
            {lang('View employment letter only', 'Ona barua ya ajira tu')}
          </Button>
          <Button onClick={() => view('salary')}>{lang('View salary letter only', 'Ona barua ya mshahara tu')}</Button>
        </Row>
      )}
      <Loaded resource={cases}>{(all) => <MyRequests cases={all} />}</Loaded>
    </>
  );
}
