/*
 * Builds the status badge and the preview and publish buttons from the shared store resource.
 */
import { Badge } from '#ui/display/badge.tsx';
import { buttonFor } from '../actions.ts';
import { storeSetup } from '../store-data.ts';
import { publicationLook } from '../store-words.ts';

/** The store's status and its two buttons, for a `Screen`. */
export function storeHeading() {
  // Until the set-up has loaded, spreading the empty object adds nothing to the screen. A missing
  // store counts as unpublished and so gets the publish button.
  if (!storeSetup.data) return {};
  const isPublished = storeSetup.data.store?.store_status === 'published';
  const { label, tone } = publicationLook(isPublished);
  return {
    badge: <Badge tone={tone}>{label}</Badge>,
    moreActions: [buttonFor('ecPreviewStore'), !isPublished && buttonFor('ecPublishStore')],
  };
}
