/*
 * Fills the drawer's profile and application tabs from a candidate record handed in by the drawer.
 * The profile tab lists facts and offers AI screening; the application tab shows uploaded files
 * and the answers to the job's questions. Neither tab keeps state: screening is requested from the
 * server and its result is read from the candidate, and a file is fetched when its entry is
 * clicked.
 */
import { FileText, Sparkles } from 'lucide-preact';
import { formatPhone } from '#contract/phone-number.ts';
import { isUnanswered, type Answer } from '#contract/recruiting/application.ts';
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import type { CandidateFile } from '#contract/recruiting/candidate.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { inReadersLanguage } from '#features/job-posting/default-words.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { countryText } from '../countries.tsx';
import { GENDERS, SOURCES } from '../recruiting-terms.ts';

interface TabProps {
  candidate: ServedCandidate;
}

function rescreenCandidate(candidate: ServedCandidate) {
  // Shown before the request starts, so that the click has a visible effect while the screening is
  // still running.
  toast(lang('Running AI screening…', 'Uchujaji wa AI unaendelea…'), 'info');
  return runRequest({
    // The whole candidate serves as `params`; the route names just its `candidateId`.
    request: () => hrData.call('POST /hr-payroll/candidates/:candidateId/screen', { params: candidate }),
    success: lang('AI screening complete', 'Uchujaji wa AI umekamilika'),
    failure: lang('Screening unavailable', 'Uchujaji haupatikani'),
  });
}

function Screening({ candidate }: TabProps) {
  // Absent until the candidate has been screened. That one value decides the button's wording,
  // whether the match bar is there and whether the text is the summary or 'Not screened yet.'.
  const { screening } = candidate;
  const run = (
    <Button icon={Sparkles} onClick={() => rescreenCandidate(candidate)}>
      {screening ? lang('Screen again', 'Chuja tena') : lang('Run screening', 'Anza uchujaji')}
    </Button>
  );
  // The score is used as a percentage as it stands: 72 fills the bar to 72 and reads '72%'.
  return (
    <Card title={lang('AI screening', 'Uchujaji wa AI')} actions={run}>
      {screening && (
        <Progress label={lang('Match', 'Ulinganifu')} value={screening.score} detail={`${screening.score}%`} />
      )}
      <Text block tone="neutral">
        {screening?.summary ?? lang('Not screened yet.', 'Bado hajachujwa.')}
      </Text>
    </Card>
  );
}

export function ProfileTab({ candidate }: TabProps) {
  const { expectedSalary, locationCity, candidateLocation } = candidate;
  // The location leaves out whichever part is empty, so that no stray comma remains: 'Mombasa'
  // with 'KE' gives the city, a comma, then flag and country, while the city alone gives
  // 'Mombasa'. A missing salary is passed on as it is and does not reach `formatMoney`.
  const facts = [
    { label: WORDS.email(), value: candidate.email, wide: true },
    { label: WORDS.phone(), value: formatPhone(candidate.phone) },
    { label: lang('Source', 'Chanzo'), value: SOURCES.label(candidate.source) },
    { label: lang('Gender', 'Jinsia'), value: GENDERS.label(candidate.gender) },
    { label: lang('Experience (yrs)', 'Uzoefu (miaka)'), value: candidate.experienceYears },
    { label: lang('Nationality', 'Uraia'), value: countryText(candidate.nationality) },
    {
      label: lang('Location', 'Mahali'),
      value: [locationCity, countryText(candidateLocation)].filter(Boolean).join(', '),
    },
    { label: lang('Expected Salary', 'Mshahara Anaotarajia'), value: expectedSalary && formatMoney(expectedSalary) },
  ];
  return (
    <>
      <Facts facts={facts} />
      <Screening candidate={candidate} />
    </>
  );
}

/**
 * `fileName` finds the file on the server, while `originalName` is the name the applicant's file
 * is shown and opened under.
 */
async function openFile({ candidateId }: ServedCandidate, { fileName, originalName }: CandidateFile) {
  const file = await hrData.call('GET /hr-payroll/candidates/:candidateId/files/:fileName', {
    params: { candidateId, fileName },
    as: 'file',
  });
  // A failed call is reported through `ok`, so it has to be checked before `data` is used.
  if (file.ok) await openUploadedFile(file.data, originalName);
  else toast(lang('Could not open the file', 'Imeshindwa kufungua faili'), 'error');
}

/**
 * Puts an answer of whatever kind into one line of text. The order of the tests matters: yes and
 * no, stored as booleans or as words, are settled before the test for unanswered, so that `false`
 * reads as 'No' and not as a dash.
 */
function answerText(answer: Answer): string {
  if (answer === true || answer === 'yes') return WORDS.yes();
  if (answer === false || answer === 'no') return WORDS.no();
  // Has to come before the last line, where a missing answer would be joined into an empty string.
  if (isUnanswered(answer)) return '—';
  // A number is a rating out of five, so 4 reads '4 / 5'. Wrapping and flattening lets a single
  // text and a list share one path: 'Day' stays 'Day', and ['Day', 'Night'] becomes 'Day, Night'.
  return typeof answer === 'number' ? `${answer} / 5` : [answer].flat().join(', ');
}

export function ApplicationTab({ candidate }: TabProps) {
  // A candidate without an application, or with one that lacks either list, gives empty lists and
  // not an error.
  const { answers = [], files = [] } = candidate.application ?? {};
  return (
    <>
      <ItemList>
        {files.map((file) => (
          <Item
            key={file.fileName}
            leading={<IconBox icon={FileText} />}
            title={file.originalName}
            detail={`${inReadersLanguage(file.label)} · ${formatFileSize(file.size)}`}
            onClick={() => openFile(candidate, file)}
          />
        ))}
      </ItemList>
      <Facts
        facts={answers.map(({ label, value }) => ({
          label: inReadersLanguage(label),
          value: <Text block>{answerText(value)}</Text>,
          wide: true,
        }))}
      />
    </>
  );
}
