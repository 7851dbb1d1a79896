/*
 * Runs staff surveys of two types, eNPS and pulse, and works out their results. Responses are
 * stored inside the survey record, and the results are calculated from them each time a survey is
 * returned instead of being saved. All routes answer through present, which swaps the single
 * responses for the totals; a new route should do the same, or it would hand out what individuals
 * answered.
 */
import {
  responseInput,
  surveyInput,
  type Survey,
  type SurveyResponse,
  type SurveyResults,
} from '#contract/hr-payroll/survey.ts';
import { sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { HR_AREA } from '../hr-access.ts';

/**
 * Both ends count as valid scores: 0 is an answer to an eNPS survey but is refused for a pulse
 * survey.
 */
const SCALES = { enps: { lowest: 0, highest: 10 }, pulse: { lowest: 1, highest: 5 } };

type StoredSurvey = Survey & { responses: SurveyResponse[] };

const surveys = defineCollection<StoredSurvey, 'surveyId'>({
  name: 'hr-surveys',
  module: 'hr_payroll',
  noun: 'survey',
  idField: 'surveyId',
});

/** eNPS is the share of promoters (9 and 10) less the share of detractors (0 to 6). */
function resultsOf({ type, responses }: StoredSurvey): SurveyResults {
  const responseCount = responses.length;
  // Without responses there is just the count, since dividing by zero would give NaN for the
  // average or the eNPS.
  if (responseCount === 0) return { responseCount };
  if (type === 'pulse') {
    // Rounded to one decimal by way of tenths: scores 4, 4 and 5 average 4.333, which becomes 43
    // tenths and so 4.3.
    return { responseCount, average: Math.round((sumBy(responses, ({ score }) => score) / responseCount) * 10) / 10 };
  }
  const promoters = responses.filter(({ score }) => score >= 9).length;
  const detractors = responses.filter(({ score }) => score <= 6).length;
  // Scores of 7 and 8 are in neither group but still count in the divisor. Scores 10, 9, 8 and 3
  // give (2 - 1) / 4, so an eNPS of 25. The range is -100 to 100.
  return { responseCount, promoters, detractors, enps: Math.round(((promoters - detractors) / responseCount) * 100) };
}

/**
 * Takes the responses out of the copy that is returned and leaves the stored survey as it was.
 */
function present(stored: StoredSurvey): Survey {
  const { responses: _responses, ...survey } = stored;
  return { ...survey, results: resultsOf(stored) };
}

export const surveysArea = defineArea({
  ...HR_AREA,
  routes: [
    serve('GET /hr-payroll/surveys', (context) => ({ surveys: surveys.list(context).toReversed().map(present) })),

    serve('POST /hr-payroll/surveys', { body: surveyInput }, (context) => {
      // The top of the scale is fixed by the type and saved with the survey, so the request does
      // not choose it.
      const scaleMax = SCALES[context.body.type].highest;
      return reply(201, present(surveys.insert(context, { ...context.body, scaleMax, status: 'open', responses: [] })));
    }),

    serve('POST /hr-payroll/surveys/:surveyId/responses', { body: responseInput }, (context) => {
      const { surveyId, type, responses } = surveys.get(context, context.params.surveyId);
      const { lowest, highest } = SCALES[type];
      const { score } = context.body;
      if (score < lowest || score > highest)
        refuse(400, 'score_out_of_scale', [
          `The score must be from ${lowest} to ${highest}.`,
          `Alama lazima iwe kuanzia ${lowest} hadi ${highest}.`,
        ]);
      // Builds a new list instead of pushing onto the one just read, so the stored survey changes
      // through the update alone.
      return present(surveys.update(context, surveyId, { responses: [...responses, context.body] }));
    }),

    serve('POST /hr-payroll/surveys/:surveyId/close', (context) =>
      present(surveys.update(context, context.params.surveyId, { status: 'closed' })),
    ),
  ],
});
