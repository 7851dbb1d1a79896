/*
 * Fills a demo tenant with a sales pipeline: twelve prospects become leads, some with an activity
 * and a deal. Leads are posted through the API, because the activity and the deal need the leadId
 * that comes back. Those two are then inserted straight into their collections under a past clock,
 * so the fields that the routes would derive are set by hand. A prospect's position in the list
 * drives its dates and phone number.
 */
import { addDays, addMonths, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import type { Lead, LeadStatus } from '#contract/crm/lead.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { contactsDemo } from './contacts-demo.ts';
import { leads } from './lead-routes.ts';
import { activities, deals } from './pipeline-routes.ts';

type Prospect = [
  name: string,
  company: string,
  source: string,
  status: LeadStatus,
  deal?: [name: string, amount: number, monthsAgo: number],
];

/**
 * The order matters: the index shifts follow-up and activity dates, so moving a row changes them.
 * The full name is also the key into ACTIVITIES, so a rename has to be made in both places.
 */
const PROSPECTS: Prospect[] = [
  ['Joyce Mrema', 'Upendo Secondary School', 'Referral', 'won', ['Roofing for two classrooms', 8_400_000, 5]],
  ['Ally Mbwana', 'Kigamboni Estates', 'Walk-in', 'won', ['Cement for twelve houses', 14_250_000, 4]],
  ['Stella Kimaro', 'Moshi Coffee Lodge', 'Website', 'lost', ['Bathroom fittings', 5_100_000, 3]],
  ['Fadhili Sanga', 'Mbezi Poultry Farm', 'Referral', 'won', ['Wire mesh and posts', 3_780_000, 3]],
  ['Grace Temba', 'Arusha Safari Camps', 'Event', 'negotiation', ['Water tanks and piping', 11_600_000, 2]],
  ['Ibrahim Chande', 'Tanga Marine Works', 'Phone call', 'proposal', ['Marine paint, one year', 6_900_000, 1]],
  ['Lucy Mollel', 'Njiro Medical Centre', 'Referral', 'proposal', ['Floor tiles for the new wing', 9_350_000, 1]],
  ['Daudi Magesa', 'Mwanza Block Makers', 'Social media', 'qualified', ['Monthly cement supply', 12_000_000, 0]],
  ['Mariam Haule', 'Sinza Apartments', 'Website', 'qualified', ['Doors and locks', 4_200_000, 0]],
  ['Kelvin Urio', 'Tegeta Car Wash', 'Walk-in', 'lead', ['Pump and hoses', 1_450_000, 0]],
  ['Asha Makame', 'Bagamoyo Beach Resort', 'Social media', 'lead'],
  ['Noel Kapinga', 'Goba Parish', 'Referral', 'lead'],
];

/**
 * Percentages posted as the lead's probability, so a lead in negotiation gets 75. The Record type
 * makes a new status without a chance a type error.
 */
const CHANCES: Record<LeadStatus, number> = {
  lead: 10,
  qualified: 30,
  proposal: 50,
  negotiation: 75,
  won: 100,
  lost: 0,
};

/** The latest last, a day or so apart. A task is still to be done. */
const ACTIVITIES: Record<string, [type: string, summary: string]> = {
  'Grace Temba': ['meeting', 'Site visit: they ask for 5% off and free delivery'],
  'Ibrahim Chande': ['email', 'Sent the quotation for a year of marine paint'],
  'Lucy Mollel': ['email', 'Sent tile samples and the quotation'],
  'Daudi Magesa': ['call', 'Needs 400 bags a month, delivered on Mondays'],
  'Mariam Haule': ['call', 'Asked for door sizes and a delivery date'],
  'Kelvin Urio': ['task', 'Call back with the price of a 2 hp pump'],
  'Asha Makame': ['task', 'Send the catalogue of garden lights'],
  'Noel Kapinga': ['task', 'Visit the parish hall to measure the roof'],
};

export const pipelineDemo = defineDemo({
  name: 'pipeline',
  needs: [contactsDemo],
  async fill({ api, context }) {
    for (const [place, [fullName, companyName, source, status, deal]] of PROSPECTS.entries()) {
      // A prospect without an entry gets an undefined summary, which leaves out both the activity
      // and the follow-up date.
      const [activityType = '', summary] = ACTIVITIES[fullName] ?? [];
      // The first prospect with an activity has index 4 and is due tomorrow; the last has index 11
      // and is due in 8 days.
      const nextFollowUpAt = summary && addDays(today(), place - 3);
      const { leadId } = await api.post<Lead>('/api/crm/leads', {
        leadNumber: `LEAD-${Date.now() + place}`,
        fullName,
        companyName,
        source,
        status,
        phoneNumber: `0${756_204_118 + place * 1_310_457}`,
        emailAddress: `${fullName.split(' ')[0]}@${companyName.replaceAll(' ', '')}.test`.toLowerCase(),
        expectedValue: deal?.[1],
        probability: CHANCES[status],
        assignedToUserId: context.userId,
        nextFollowUpAt,
      });
      if (summary) {
        const completed = activityType !== 'task';
        // With twelve prospects, index 4 lands 8 days ago and index 11 yesterday, so no activity
        // lies in the future.
        asOf(new Date(`${addDays(today(), place - PROSPECTS.length)}T11:20+03:00`), () =>
          activities.insert(context, {
            leadId,
            activityType,
            summary,
            completed,
            status: completed ? 'completed' : 'pending',
            nextFollowUpAt,
          }),
        );
      }
      // Two of the twelve have no deal, so ten deals are made.
      if (!deal) continue;

      // The routes stamp a deal with the present, and the monthly chart needs a past.
      const [name, amount, monthsAgo] = deal;
      const opened = addMonths(today(), -monthsAgo);
      // Deals have no 'lead' stage; their first one is called 'new_lead', while the other names
      // are the same for both.
      const stage = status === 'lead' ? 'new_lead' : status;
      // The value repeats the amount, as the opportunities route does in its prepare step, which a
      // direct insert does not pass through.
      const terms = { amount, value: amount, expectedCloseDate: addDays(opened, 70) };
      asOf(new Date(`${opened}T09:00+03:00`), () =>
        deals.insert(context, { name, companyName, leadId, stage, ...terms }),
      );
    }
    const wrongNumber = await api.post<Lead>('/api/crm/leads', {
      fullName: 'Juma Salehe',
      companyName: 'Kariakoo Timber',
      source: 'Phone call',
      phoneNumber: '0756000111',
    });
    // Gives the trash something to show. The lead has to be stored first, since trashing goes by
    // its id.
    leads.trash(context, wrongNumber.leadId);
    await api.post('/api/crm/contact-groups/from-filter', {
      targetGroupName: 'Reachable by email',
      filters: { hasEmail: true },
    });
  },
});
