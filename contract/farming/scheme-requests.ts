import type { OfTenant } from '../requests.ts';
import type { ActionType, Contract, Details, Farmer, InputIssue, Intake, Settlement, Visit } from './scheme.ts';
import type { TraceResult, Workspace } from './workspace.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: `inputs` with a quantity below zero and the `Issue number` takes goods back: up to what the issue
     * still holds, at the cost at which they left, and not what an approved settlement has deducted. They are booked on
     * `Date`, or on the day of the issue when it is missing, or on the first open day since. `intake` with an `Intake
     * reference` and its gross weight below zero voids that intake, as long as it is not graded. A disputed settlement
     * that was paid can be voided too. Voiding takes the harvest out of the stock at the value that it came in with.
     * Listed words may come in either language, as `contract/farming/scheme-words.ts` pairs them. A settlement takes
     * the price of the contract in force at the grading: of several for one crop, the one that was due next on that
     * day, also when it is entered later, or the newest where they have no due dates. Until it is approved, all of the
     * farmer's open inputs come off it, also those entered later (`contract/farming/settling.ts`). An input that had no
     * cost yet costs what turns out later. A corrected price holds for those that wait for their review, also when they
     * are sent back to it. Where the contract has no price, `Net payable` in the review is what the harvest is worth,
     * before the inputs. Any `Payment readiness` but `Ready` holds the payment. `Date` is the day on which an issue, a
     * graded harvest, a payment or one that a resolved dispute takes back is booked; today when it is missing. What
     * corrects, values or voids a harvest later, and the inputs that come off it, is booked on the day of its grading,
     * or on the first open day since where that month is locked. A harvest is weighed in kg and comes into stock in its
     * item's unit; where that is no weight, as with sacks, it is a cost at once.
     */
    'POST /contract-farming/actions': {
      body: OfTenant & { actionType: ActionType; actorUserId: string; details: Details };
    };
    'GET /contract-farming/farmers': { query: OfTenant; reply: { farmers?: Farmer[] } };
    'GET /contract-farming/contracts': { query: OfTenant; reply: { contracts?: Contract[] } };
    'GET /contract-farming/input-issues': { query: OfTenant; reply: { inputIssues?: InputIssue[] } };
    'GET /contract-farming/visits': { query: OfTenant; reply: { visits?: Visit[] } };
    'GET /contract-farming/intakes': { query: OfTenant; reply: { intakes?: Intake[] } };
    /** Production: `worth` and `recoveries` let the page show how an amount came about, and that a price is missing. */
    'GET /contract-farming/settlements': {
      query: OfTenant & { status?: string };
      reply: { settlements?: Settlement[] };
    };
    'GET /contract-farming/workspace': {
      query: OfTenant & { primary: string; secondary: string; role: string };
      reply: Partial<Workspace>;
    };
    'GET /contract-farming/traceability': {
      query: OfTenant & { entityType: string; entityId: string };
      reply: Partial<TraceResult>;
    };
  }
}
