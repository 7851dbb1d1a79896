import type { DocumentData } from '#contract/documents/document-data.ts';
import type { TenantContext } from '../letterhead/letterhead-profile.ts';
import type { DocumentTemplate } from '../templates/template-settings.ts';

/** Everything that one printed page is drawn from. */
export interface PrintJob {
  model: DocumentData;
  context: TenantContext;
  template: DocumentTemplate;
}
