/*
 * Types the requests for deals and for the activities logged beside them, merged into the shared
 * `Requests` interface. `Deal` and `Activity` describe what comes back: little in them is certain,
 * and some facts may come under two names, such as `name` and `opportunityName`. The field types
 * describe what is sent and are stricter, save where a request wraps them in `Partial`.
 */
import type { OfTenant } from '../requests.ts';

export interface Deal {
  id: string;
  name?: string | undefined;
  opportunityName?: string;
  companyName?: string | undefined;
  leadId?: string | undefined;
  /** Absent counts as `new_lead`. */
  stage?: string;
  pipelineStage?: string;
  amount?: number | undefined;
  currencyCode?: string | undefined;
  /** What the monthly chart adds up. */
  value?: number | undefined;
  dealValue?: number;
  expectedCloseDate?: string | undefined;
  createdAt?: string;
}

export interface Activity {
  activityId: string;
  /**
   * A second name for the id; `activityId` is the one the type guarantees.
   */
  id?: string;
  /** "system" for a campaign. */
  leadId?: string;
  /** For what concerns a contact, such as a hotel guest. */
  contactId?: string;
  activityType?: string;
  type?: string;
  summary?: string;
  note?: string | undefined;
  description?: string;
  notes?: string;
  completed?: boolean;
  status?: string;
  nextFollowUpAt?: string | undefined;
  createdAt?: string;
}

/**
 * Needed in full to create a deal, while an update may send any part of them beside the two stage
 * names.
 */
interface DealFields {
  name: string;
  companyName: string;
  leadId: string;
  stage: string;
}

interface DealTerms {
  amount: number;
  currencyCode: string;
  expectedCloseDate: string;
}

/**
 * Creating an activity and editing one both send these in full; only the follow-up date may be
 * left out.
 */
export interface ActivityFields {
  leadId: string;
  activityType: string;
  summary: string;
  note: string;
  nextFollowUpAt?: string | undefined;
}

type ByMember = OfTenant & { createdByUserId: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /crm/opportunities': { query: OfTenant; reply: { opportunities?: Deal[] } };
    /** A conversion sends no terms; the deal form does. */
    'POST /crm/opportunities': { body: ByMember & DealFields & Partial<DealTerms> };
    'PUT /crm/opportunities/:id': { body: { stage: string; pipelineStage: string } & Partial<DealFields & DealTerms> };
    'GET /crm/activities': { query: OfTenant; reply: { activities?: Activity[] } };
    'POST /crm/activities': { body: ByMember & ActivityFields };
    'PUT /crm/activities/:activityId': {
      /**
       * The first form changes only whether the activity is done; the second rewrites its fields.
       */
      body:
        | { completed: boolean; status: 'completed' | 'pending' }
        | (ActivityFields & { description?: string; type?: string });
    };
    'DELETE /crm/activities/:activityId': {};
  }
}
