import { procErrText } from '#features/purchase-orders/failure-text.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { readOrderRequest } from '../frame/procurement-data.ts';
import { openRequestEditor } from './request-editor.tsx';
import { openRequestReview } from './request-review.tsx';

/** A new request or a draft opens in the editor, any other in the review. */
export async function openRequest(orderRequestId?: string): Promise<void> {
  if (!orderRequestId) return openRequestEditor();
  const result = await forDialog(readOrderRequest(orderRequestId));
  if (!result) return;
  if (!result.ok) return toast(procErrText(result), 'error');
  if (result.data.status === 'draft') openRequestEditor(result.data);
  else openRequestReview(result.data);
}
