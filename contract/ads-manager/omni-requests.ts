/*
 * Adds the endpoints for campaigns that span several platforms to the shared `Requests` interface:
 * listing, creating, editing, approving, and changing or previewing one format slot. These are
 * types alone, with no run-time code.
 */
import type { Listed } from '../requests.ts';
import type { AdsRead, AdsWrite } from './console-requests.ts';
import type { Omni, OmniBrief, OmniChoices, OmniDetail } from './omni.ts';

export interface SlotPreview {
  name: string;
  frame: 'feed' | 'story';
  headline: string;
  primaryText: string;
  mediaId?: string | undefined;
}

declare module '#contract/requests.ts' {
  // `Partial<OmniChoices>` lets creation leave out choices, while `OmniBrief` must be complete
  // both there and in the later PATCH.
  interface Requests {
    'GET /ads-manager/omni': { own: true } & AdsRead<Listed<'campaigns', Omni>>;
    /** A choice is sent only when something was chosen. */
    'POST /ads-manager/omni': AdsWrite<
      OmniBrief & Partial<OmniChoices> & { userId: string; language: string },
      { omniId?: string }
    >;
    'PATCH /ads-manager/omni/:omniId': AdsWrite<OmniBrief>;
    'GET /ads-manager/omni/:omniId/detail': AdsRead<OmniDetail>;
    'POST /ads-manager/omni/:omniId/approve-all': AdsWrite<unknown, { results?: { ok?: boolean; dryRun?: boolean }[] }>;
    'PATCH /ads-manager/omni/:omniId/slots/:slotKey': { own: true } & AdsWrite<{
      /**
       * All three fields are required, so a caller that changes one must send the other two as
       * well.
       */
      mediaId: string;
      headline: string;
      primaryText: string;
    }>;
    'GET /ads-manager/omni/:omniId/slots/:slotKey/previews': { own: true } & AdsRead<Listed<'previews', SlotPreview>>;
  }
}
