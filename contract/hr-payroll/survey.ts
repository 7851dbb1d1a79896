import * as v from 'valibot';
import { optionalLongText, requiredLongText } from '#contract/field-shapes.ts';

export const surveyInput = v.object({ title: requiredLongText, type: v.picklist(['enps', 'pulse']) });

export const responseInput = v.object({ score: v.pipe(v.number(), v.integer()), comment: optionalLongText });

export type SurveyResponse = v.InferOutput<typeof responseInput>;

export interface SurveyResults {
  responseCount: number;
  /** Absent until somebody has answered. */
  enps?: number;
  promoters?: number;
  detractors?: number;
  average?: number;
}

export interface Survey extends v.InferOutput<typeof surveyInput> {
  surveyId: string;
  status: 'open' | 'closed';
  scaleMax: number;
  results?: SurveyResults;
}
