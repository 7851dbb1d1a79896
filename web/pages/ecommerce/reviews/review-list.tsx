/*
 * Lists customer reviews and lets the shop approve, reject or delete them. The status filter is a
 * signal that feeds the list request, so choosing a status changes what the server is asked for.
 * Row actions go through `runRequest`, which is given the request together with its success and
 * failure messages. The small render functions above the view turn one review into the content of
 * a cell.
 */
import { useSignal } from '@preact/signals';
import { ratingStars, type ReviewStatus, type StoreReview } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { storeData } from '../store-data.ts';
import { STORE_WORDS } from '../store-words.ts';

/**
 * A text of exactly 180 characters is shown whole; one of 181 is cut to its first 180 plus an
 * ellipsis.
 */
const SHOWN_CHARACTERS = 180;

/**
 * Each entry holds the English label, the Swahili label and the badge tone. The filter options and
 * the status badges both come from here, so a status added here reaches both.
 */
const reviewStatuses = vocabulary({
  pending: ['Pending', 'Yanasubiri', 'warning'],
  approved: ['Approved', 'Yameidhinishwa', 'success'],
  rejected: ['Rejected', 'Yamekataliwa', 'danger'],
});

/**
 * The row actions pass just `approved` or `rejected`, so two success messages are enough. Another
 * status would need its own message, since everything but `approved` is reported as a rejection.
 */
function moderate({ review_id: reviewId }: StoreReview, status: ReviewStatus) {
  return runRequest({
    request: () => storeData.call('PUT /ecommerce/reviews/:reviewId', { params: { reviewId }, body: { status } }),
    success:
      status === 'approved'
        ? lang('Review approved', 'Maoni yameidhinishwa')
        : lang('Review rejected', 'Maoni yamekataliwa'),
    failure: lang('Failed to update review', 'Imeshindwa kusasisha maoni'),
  });
}

function deleteReview({ review_id: reviewId }: StoreReview) {
  return runRequest({
    confirm: { message: lang('Delete this review?', 'Futa maoni haya?'), danger: true },
    request: () => storeData.call('DELETE /ecommerce/reviews/:reviewId', { params: { reviewId }, bare: true }),
    success: lang('Review deleted', 'Maoni yamefutwa'),
    failure: lang('Failed to delete review', 'Imeshindwa kufuta maoni'),
  });
}

/**
 * The name falls back to a dash, while a missing email or an unverified buyer simply leaves that
 * line out.
 */
function reviewer({ customer_name: name, customer_email: email, is_verified_buyer: isVerified }: StoreReview) {
  return (
    <Stack gap="none">
      <span>{name || '—'}</span>
      {email && (
        <Text tone="neutral" size="small">
          {email}
        </Text>
      )}
      {isVerified && (
        <Text tone="success" size="small">
          {lang('✓ Verified', '✓ Amethibitishwa')}
        </Text>
      )}
    </Stack>
  );
}

/**
 * The full text stays available as the tooltip when the visible part is cut; a review without a
 * body renders as empty text.
 */
function wording({ title, body }: StoreReview) {
  const text = body ?? '';
  return (
    <Stack gap="none">
      {title && <strong>{title}</strong>}
      <span title={text}>{text.length > SHOWN_CHARACTERS ? `${text.slice(0, SHOWN_CHARACTERS)}…` : text}</span>
    </Stack>
  );
}

export function View() {
  // Written by the filter and read by the request below, so a new choice renders the view again
  // with a different query.
  const status = useSignal('');
  const reviews = storeData.useList('GET /ecommerce/reviews', 'reviews?', { query: { status: status.value } });
  // Serves for both `empty` and `noMatch`, because the filtering happens in the request and an
  // empty answer does not tell the two cases apart.
  const empty = lang('No reviews to show.', 'Hakuna maoni ya kuonyesha.');
  // A review without a status is badged as pending, and the `warning` tone applies unless the
  // vocabulary's look brings its own. An action leading to the review's present status is left
  // out: a pending review offers approve, reject and delete, an approved one reject and delete.
  // The product column tries name, then slug, then id, so there is something to recognise the
  // product by.
  return (
    <Screen id="tab-reviews" title={STORE_WORDS.reviews()}>
      <RecordList<StoreReview>
        source={reviews}
        rowKey={(review) => review.review_id}
        filters={[
          {
            label: WORDS.status(),
            all: lang('All reviews', 'Maoni yote'),
            options: reviewStatuses.options(),
            chosen: status,
          },
        ]}
        empty={empty}
        noMatch={empty}
        columns={[
          textColumn(WORDS.product(), (review) => review.product_name || review.product_slug || review.product_id, {
            strong: true,
          }),
          { header: WORDS.customer(), cell: reviewer, value: (review) => review.customer_name },
          textColumn(lang('Rating', 'Alama'), (review) => ratingStars(review.rating ?? 0), {
            tone: () => 'warning',
            nowrap: true,
          }),
          {
            header: lang('Review', 'Maoni'),
            cell: wording,
            // Joins the uncut title and body, so the column's plain value is not limited to the
            // characters shown.
            value: (review) => `${review.title ?? ''} ${review.body ?? ''}`,
            phone: 'wide',
          },
          badgeColumn(WORDS.status(), (review) => ({
            tone: 'warning',
            ...reviewStatuses.look(review.status || 'pending'),
          })),
          dateColumn(WORDS.date(), (review) => review.created_at, { phone: 'hidden' }),
        ]}
        rowActions={(review) => [
          review.status !== 'approved' && { label: WORDS.approve(), run: () => moderate(review, 'approved') },
          review.status !== 'rejected' && { label: WORDS.reject(), run: () => moderate(review, 'rejected') },
          { label: WORDS.delete(), danger: true, run: () => deleteReview(review) },
        ]}
      />
    </Screen>
  );
}
