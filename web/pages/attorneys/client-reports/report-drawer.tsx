/*
 * Opens a drawer on one report taken from a list the caller passes in, with its counts, sending
 * buttons, deliveries and, unless the report was attached, a text editor. The report is picked out
 * of that list and not requested separately, so the drawer follows the list as it changes. An
 * effect watches the same source and closes the drawer once a report that was shown drops out of
 * it. The actions of a report are split by position between the drawer's own actions and the
 * buttons in its content.
 */
import { useSignalEffect } from '@preact/signals';
import { Upload } from 'lucide-preact';
import type { EngagementReport, ReportDelivery } from '#contract/attorneys/client-reports/engagement-report.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { type Loadable, partOf } from '#ui/feedback/loaded.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { shownName } from '../labels/human-label.ts';
import { reportActions, uploadEdited } from './report-commands.ts';
import { ReportEditor } from './report-editor.tsx';
import { periodInWords, portalLook, REPORT_FILES } from './report-terms.ts';

/**
 * Shows nothing for a report without stats. Each tuple holds the count, the English singular, the
 * Swahili words and, where adding an s would be wrong, the English plural, as in "tasks done". A
 * missing count becomes 0, and three bookings read "miadi 3" in Swahili.
 */
function Counts({ report: { v2 } }: { report: EngagementReport }) {
  if (!v2?.stats) return null;
  const { matters, courtSessions, documents, bookings, tasksDone } = v2.stats;
  const counts = [
    [matters?.total, 'case', 'mashauri'],
    [courtSessions, 'court session', 'vikao vya mahakama'],
    [documents, 'document', 'nyaraka'],
    [bookings, 'booking', 'miadi'],
    [tasksDone, 'task done', 'kazi zilizokamilika', 'tasks done'],
    [v2.eventCount, 'log entry', 'shughuli', 'log entries'],
  ] as const;
  return (
    <Row>
      {counts.map(([count = 0, one, swahili, many]) => (
        <Badge key={one}>{lang(counted(count, one, many), `${swahili} ${count}`)}</Badge>
      ))}
    </Row>
  );
}

function Delivery({ channel, to, at, status, error }: ReportDelivery) {
  return (
    <Item
      title={dotted(channel === 'whatsapp' ? 'WhatsApp' : WORDS.email(), to)}
      detail={dotted(formatDateTime(at), error)}
      trailing={status === 'failed' && <Badge tone="danger">{lang('failed', 'imeshindwa')}</Badge>}
    />
  );
}

function ReportDetail({ report }: { report: EngagementReport }) {
  // Reversing the deliveries before cutting the list is what keeps the last six entries; the other
  // way round, the first six would remain. With eight deliveries, the eighth comes first and the
  // third last. `toReversed` makes a copy, so the report's own array keeps its order.
  return (
    <>
      <Counts report={report} />
      <Row>
        <ActionButtons actions={reportActions(report).slice(1, 4)} />
        <ChooseFiles accept={REPORT_FILES} onFiles={(files) => uploadEdited(report, files)}>
          {(open) => (
            <Button size="small" icon={Upload} onClick={open}>
              {lang('Upload edited file', 'Pakia faili lililohaririwa')}
            </Button>
          )}
        </ChooseFiles>
      </Row>
      <Card title={lang('Deliveries', 'Zilizotumwa')}>
        <ShortList most={6} empty={lang('Not sent to the client yet.', 'Bado haijatumwa kwa mteja.')}>
          {(report.deliveries ?? [])
            .toReversed()
            .slice(0, 6)
            .map((delivery) => (
              <Delivery {...delivery} />
            ))}
        </ShortList>
      </Card>
      {report.source !== 'attached' && (
        <ReportEditor
          report={report}
          texts={['executiveSummary', 'nextSteps', 'decisionsNeeded']}
          savedText={lang(
            'Report text saved. The PDF uses it from now on.',
            'Maandishi yamehifadhiwa. PDF itayatumia kuanzia sasa.',
          )}
        />
      )}
    </>
  );
}

export function openReportDrawer(reports: Loadable<EngagementReport[]>, reportId: string) {
  // Derives a source for this one report from the whole list. Its data is undefined when the list
  // has loaded without that id.
  const source = partOf(reports, (all) => all.find((report) => report.reportId === reportId));
  // Remembers that the report has been seen. Without it, a drawer opened for an id not in the list
  // would close at once, and the `missing` text could not be read.
  let wasShown = false;
  return openDialog((close) => {
    useSignalEffect(() => {
      // The default stands before the spread so that `data` can be read in states that lack it,
      // while a real value replaces it. Reading `state.value` also subscribes the effect, which
      // then runs again whenever the source changes.
      const { status, data } = { data: undefined, ...source.state.value };
      // Deleted, or changed so that the list's filters leave it out.
      if (status === 'loaded' && !data && wasShown) close();
      // Once true, this stays true, so a later state without data cannot reset it.
      wasShown ||= data !== undefined;
    });
    // `toSpliced(1, 3)` removes the three actions that `ReportDetail` shows as buttons. Of the
    // seven, preview, the two downloads and delete remain here.
    return (
      <RecordDrawer
        source={source}
        kind={lang('Report', 'Ripoti')}
        missing={lang('This report is no longer in the list.', 'Ripoti hii haipo tena kwenye orodha.')}
        describe={(report) => ({
          name: shownName(report.clientDisplayName),
          description: dotted(periodInWords(report), report.v2?.reference),
          badge: portalLook(report),
          actions: reportActions(report).toSpliced(1, 3),
          tabs: [{ id: 'report', label: '', content: <ReportDetail report={report} /> }],
        })}
      />
    );
  });
}
