/**
 * Types the reply to a member's request for their own work: five optional lists whose rows `Texts`
 * builds from field names, with each field an optional string. The request joins the shared
 * `Requests` interface by declaration merging.
 */
type Texts<Field extends string> = Partial<Record<Field, string>>;

/** What one member of a law firm is on. */
export interface LegalWork {
  matters?: Texts<'matterNo' | 'title' | 'clientName' | 'role' | 'nextHearingAt' | 'status'>[];
  tasks?: Texts<'title' | 'matterNo' | 'clientName' | 'dueDate' | 'status'>[];
  hearings?: Texts<'scheduledAt' | 'matterNo' | 'matterTitle' | 'venue' | 'purpose' | 'status'>[];
  appointments?: Texts<'title' | 'startsAt' | 'clientName' | 'matterNo' | 'location' | 'status'>[];
  fieldLog?: Texts<'purpose' | 'occurredAt' | 'matterNo' | 'clientName'>[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/me/work': { reply: LegalWork };
  }
}
