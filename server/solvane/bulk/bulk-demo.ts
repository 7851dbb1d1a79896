/*
 * Fills a demo company with bulk SMS data through the area's own API routes, so the data passes
 * the same checks as a user's. Each group of people gets its contacts, a template and a campaign
 * made from that template, and afterwards one contact is opted out and one template trashed. The
 * calls are awaited in turn because later ones use ids and contacts from earlier ones.
 */
import { addDays, instantOf, today } from '#contract/calendar-day.ts';
import type { BulkContact } from '#contract/solvane/bulk.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { SANDBOX_FAILING_NUMBER } from '../sms/sms-link.ts';

const BULK = '/api/solvane/bulk';

const PEOPLE = {
  'Wateja wa jumla': [
    'Rashidi Kombo',
    'Mariam Athumani',
    'Peter Mwakyusa',
    'Halima Nassoro',
    'Joseph Kitundu',
    'Stella Ngowi',
  ],
  Wanachama: ['Anna Mbise', 'Salum Kondo', 'Veronica Mtei', 'Issa Mkumba', 'Dorcas Mwita'],
  Wafanyakazi: ['Kelvin Mhando', 'Tatu Shabani', 'Benard Lugendo'],
};

const TEMPLATES = [
  { name: 'Mzigo mpya', body: 'Habari {jina_kwanza}, mzigo mpya umefika dukani. Karibu upate bei ya jumla.' },
  {
    name: 'Kikao cha mwezi',
    body: 'Ndugu {jina}, kikao cha mwezi ni Jumamosi saa 4 asubuhi. Tafadhali fika kwa wakati.',
  },
  { name: 'Ratiba ya zamu', body: 'Habari {jina_kwanza}, ratiba ya zamu ya wiki ijayo imebandikwa ofisini.' },
];

export const bulkSmsDemo = defineDemo({
  name: 'solvane-bulk-sms',
  async fill({ api }) {
    const modes = ['send', 'schedule', 'draft'];
    // The index ties the people, templates and modes together by position: the first group's
    // campaign is sent at once, the second's is scheduled and the third's stays a draft.
    for (const [place, [name, names]] of Object.entries(PEOPLE).entries()) {
      const groupIds = [(await api.post<{ id: string }>(`${BULK}/groups`, { name })).id];
      // Place and row keep the numbers distinct, with prefixes 0713, 0734 and 0755. The first
      // person's birthday is two days away, within the dashboard's week, and the next one's is 47
      // days later.
      const contacts = names.map((fullName, row) => ({
        name: fullName,
        phones: [`07${13 + place * 21}${420_100 + row * 5317}`],
        birthday: addDays(today(), 2 + place + row * 47).slice(5),
        fields: { mtaa: ['Kariakoo', 'Sinza', 'Mbagala'][row % 3] },
      }));
      // Goes only into the first group, the one whose campaign is sent straight away.
      const sandbox = place === 0 ? [{ name: 'Sandbox (always fails)', phones: [SANDBOX_FAILING_NUMBER] }] : [];
      await api.post(`${BULK}/contacts/import`, { contacts: [...contacts, ...sandbox], groupIds });
      await api.post(`${BULK}/templates`, TEMPLATES[place]);
      // Must follow the import, since a campaign without recipients is refused unless it is a
      // draft. The time and recurrence are kept only in schedule mode.
      await api.post(`${BULK}/campaigns`, {
        ...TEMPLATES[place],
        audience: { groupIds },
        mode: modes[place],
        scheduledFor: instantOf(`${addDays(today(), 9)}T09:00`),
        recurrence: 'monthly',
      });
    }
    const { contacts } = await api.get<{ contacts: BulkContact[] }>(`${BULK}/contacts?q=Dorcas`);
    // Done after the campaigns are made, so the scheduled one still counts this contact, who is
    // skipped when it runs.
    await api.post(`${BULK}/contacts/bulk`, { action: 'opt_out', ids: contacts.map(({ id }) => id), groupIds: [] });
    const old = { name: 'Ofa ya Sabasaba', body: 'Habari {jina_kwanza}, ofa ya Sabasaba inaisha leo saa 12 jioni.' };
    const { id } = await api.post<{ id: string }>(`${BULK}/templates`, old);
    await api.delete(`${BULK}/templates/${id}`);
  },
});
