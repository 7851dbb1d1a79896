/*
 * Assembles the CRM's route groups into one area, with the purge of old trash as its due work, and
 * declares a second area that holds just the Google connection routes. Two routes are defined in
 * place: the WhatsApp lead sync, and the organising of the contact book, which goes to a language
 * model when there is one and otherwise to the rules in `organiseBook`.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText } from '#contract/field-shapes.ts';
import { askModel, hasLanguageModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { contactRoutes } from './contact-routes.ts';
import { contacts } from './contacts.ts';
import { googleConnectionRoutes } from './google/connection.ts';
import { googleSyncRoutes } from './google/sync.ts';
import { groupRoutes } from './group-routes.ts';
import { leadRoutes } from './lead-routes.ts';
import { organiseBook } from './organise-rules.ts';
import { pipelineRoutes } from './pipeline-routes.ts';
import { purgeOldTrash, trashRoutes } from './trash.ts';
import { syncWhatsAppLeads } from './whatsapp-leads.ts';

export const crmArea = defineArea({
  modules: ['crm', 'messaging'],
  routes: [
    contactRoutes,
    groupRoutes,
    leadRoutes,
    pipelineRoutes,
    trashRoutes,
    googleSyncRoutes,
    serve('POST /crm/whatsapp-leads/sync', syncWhatsAppLeads),
    serve(
      'POST /crm/contacts/ai-organize',
      { body: v.object({ instruction: v.optional(longText, '') }) },
      (context) => {
        const prompt = { book: contacts.list(context), instruction: context.body.instruction };
        // Both branches start from the same prompt. The rule-based answer adds `aiWarning`, so the
        // caller can tell that no model was asked.
        if (hasLanguageModel(context)) return askModel(context, prompt, organiseBook);
        return {
          ...organiseBook(prompt),
          aiWarning: inBoth(['no AI key is saved', 'hakuna ufunguo wa AI uliohifadhiwa']),
        };
      },
    ),
  ],
  dueWork: [purgeOldTrash],
});

/**
 * Its module list has `solvane` besides the two of `crmArea`, so moving these routes there would
 * change the list that applies to them.
 */
export const googleContactsArea = defineArea({
  modules: ['crm', 'messaging', 'solvane'],
  routes: googleConnectionRoutes,
});
