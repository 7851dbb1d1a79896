import * as v from 'valibot';
import { personFields } from '#contract/crm/contact.ts';
import { LEAD_STATUSES, type Lead } from '#contract/crm/lead.ts';
import { route } from '#server/platform/route.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { importPeople, MOST_IMPORTED, personMatcher } from './people.ts';

export const leads = defineCollection<Lead, 'leadId'>({
  name: 'crm-leads',
  module: 'crm',
  noun: 'lead',
  idField: 'leadId',
});

const importedLead = v.object({
  ...personFields.entries,
  source: v.optional(v.string(), 'csv_import'),
  status: v.optional(v.picklist(LEAD_STATUSES), 'lead'),
});

const importBody = v.object({ leads: v.pipe(v.array(importedLead), v.maxLength(MOST_IMPORTED)) });

export const leadRoutes = [
  route('GET /leads', (context) => ({
    leads: leads.list(context).filter(personMatcher(context.query.q)).toReversed(),
  })),

  route('POST /leads/import', { body: importBody }, (context) => {
    const batch = Date.now();
    let line = 0;
    return importPeople(leads.list(context), context.body.leads, {
      add: (lead) => leads.insert(context, { ...lead, leadNumber: `LEAD-${batch}-${(line += 1)}` }),
    });
  }),
];
