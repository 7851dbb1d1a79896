/*
 * Lists the engagement surveys as cards and lets the user create one, add a response or close it.
 * The cards read from one shared list resource, while the dialogs and the confirmation send their
 * own requests. Two kinds of survey exist, and the kind decides the lowest score and which result
 * a card shows.
 */
import type { Survey } from '#contract/hr-payroll/survey.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

const surveys = hrData.list('GET /hr-payroll/surveys', 'surveys?');

/**
 * Each entry holds the English and then the Swahili wording. The record must cover every survey
 * type, and it serves both the choices in the form and the label on the card.
 */
const types = vocabulary<Survey['type']>({
  enps: ['eNPS (0–10)', 'eNPS (0–10)'],
  pulse: ['Pulse (1–5)', 'Hali ya wafanyakazi (1–5)'],
});
/**
 * The third item is the badge tone. A closed survey has none.
 */
const statuses = vocabulary<Survey['status']>({ open: ['Open', 'Wazi', 'success'], closed: ['Closed', 'Umefungwa'] });

function openNewSurvey() {
  return openFormDialog<Pick<Survey, 'title' | 'type'>, unknown>({
    title: lang('New Survey', 'Utafiti Mpya'),
    size: 'small',
    submitLabel: lang('Create Survey', 'Unda Utafiti'),
    busyLabel: lang('Creating…', 'Inaunda…'),
    initial: { title: '', type: 'enps' },
    // The title is trimmed here, at sending, so the field keeps what was typed.
    submit: ({ title, type }) =>
      hrData.call('POST /hr-payroll/surveys', {
        body: { title: title.trim(), type, createdByUserId: actingUserId() },
      }),
    success: lang('Survey created', 'Utafiti umeundwa'),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Survey Title', 'Jina la Utafiti')}
          placeholder={lang('e.g. Q3 Engagement Pulse', 'mf. Maoni ya Robo ya Tatu')}
          field={fields.title}
          required={lang('Title is required.', 'Kichwa kinahitajika.')}
        />
        <SelectField label={WORDS.type()} field={fields.type} options={types.options()} />
      </>
    ),
  });
}

/**
 * The lowest score depends on the type and the highest comes from the survey itself. A pulse
 * survey with scaleMax 5 reads "1–5"; an eNPS survey with scaleMax 10 reads "0–10". The same two
 * limits go to the number field.
 */
function respondSurvey(survey: Survey) {
  const lowest = survey.type === 'pulse' ? 1 : 0;
  const scale = `${lowest}–${survey.scaleMax}`;
  // The score starts as null and not as 0, because 0 is a real answer on the eNPS scale and must
  // not be entered by default.
  return openFormDialog<{ score: number | null; comment: string }, unknown>({
    title: lang('Add Response', 'Ongeza Jibu'),
    description: survey.title,
    size: 'small',
    submitLabel: lang('Submit', 'Wasilisha'),
    busyLabel: lang('Submitting…', 'Inawasilisha…'),
    initial: { score: null, comment: '' },
    // Compares with null for the same reason: a plain truth test would turn down a score of 0. The
    // value is false when there is nothing to report.
    validate: ({ score }) => ({ score: score === null && lang('Enter a score.', 'Weka alama.') }),
    // Since validate reports a null score, the fallback to 0 serves the number type. A comment of
    // nothing but spaces becomes undefined, so it is left out of the JSON body.
    submit: ({ score, comment }) =>
      hrData.call('POST /hr-payroll/surveys/:surveyId/responses', {
        params: survey,
        body: { score: score ?? 0, comment: comment.trim() || undefined },
      }),
    success: lang('Response recorded', 'Jibu limerekodiwa'),
    body: ({ fields }) => (
      <>
        <NumberField
          label={lang(`Score (${scale})`, `Alama (${scale})`)}
          field={fields.score}
          min={lowest}
          max={survey.scaleMax}
          whole
          nullable
        />
        <TextAreaField
          label={lang('Comment', 'Maoni')}
          placeholder={lang('Optional', 'Si lazima')}
          field={fields.comment}
          rows={2}
        />
      </>
    ),
  });
}

/**
 * Asks first, naming the survey, since several cards with the same button stand side by side.
 */
function closeSurvey(survey: Survey) {
  return runRequest({
    confirm: lang(`Close the survey "${survey.title}"?`, `Funga utafiti "${survey.title}"?`),
    request: () => hrData.call('POST /hr-payroll/surveys/:surveyId/close', { params: survey }),
    success: lang('Survey closed', 'Utafiti umefungwa'),
  });
}

function SurveyCard({ survey }: { survey: Survey }) {
  // A survey without results counts as having no responses. The eNPS has no default, because 0
  // would be a real result: such a card reads "eNPS — (0P/0D)".
  const { responseCount = 0, enps, promoters = 0, detractors = 0, average = 0 } = survey.results ?? {};
  const status = statuses.look(survey.status);
  // For a survey that is not open, the second entry is false instead of an action, so no Close
  // button is offered.
  const actions = [
    { label: lang('Add response', 'Ongeza jibu'), run: () => void respondSurvey(survey) },
    survey.status === 'open' && { label: WORDS.close(), run: () => closeSurvey(survey) },
  ];
  return (
    <Card
      title={survey.title}
      description={dotted(
        types.label(survey.type),
        lang(counted(responseCount, 'response'), `majibu ${responseCount}`),
      )}
      actions={<Badge tone={status.tone}>{status.label}</Badge>}
      footer={<ActionButtons actions={actions} />}
    >
      <Text size="large" strong>
        {survey.type === 'enps'
          ? `eNPS ${enps ?? '—'} (${promoters}P/${detractors}D)`
          : `${lang('Avg', 'Wastani')} ${average}/${survey.scaleMax}`}
      </Text>
    </Card>
  );
}

export function Surveys() {
  useFresh(surveys);
  // The button stands outside Loaded, so a survey can be created while the list is still loading
  // or has failed to load.
  return (
    <>
      <Row>
        <Button variant="primary" onClick={() => void openNewSurvey()}>
          {lang('+ New Survey', '+ Utafiti Mpya')}
        </Button>
      </Row>
      <Loaded resource={surveys}>
        {(all) =>
          all.length === 0 ? (
            <EmptyState>{lang('No surveys yet.', 'Bado hakuna tafiti.')}</EmptyState>
          ) : (
            <Grid columns={3}>
              {all.map((survey) => (
                <SurveyCard key={survey.surveyId} survey={survey} />
              ))}
            </Grid>
          )
        }
      </Loaded>
    </>
  );
}
