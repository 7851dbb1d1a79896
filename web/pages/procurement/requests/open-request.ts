import type { OrderRequest } from '#contract/procurement/order-request.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { toast } from '#ui/toast.tsx';
import { procErrText } from '../frame/failure-text.ts';
import { openRequestEditor } from './request-editor.tsx';
import { openRequestReview } from './request-review.tsx';
import { requestPath } from './request-rules.ts';

/** A new request or a draft opens in the editor, any other in the review. */
export async function openRequest(orderRequestId?: string): Promise<void> {
  if (!orderRequestId) return openRequestEditor();
  const result = await tenantApi.get<OrderRequest>(requestPath(orderRequestId));
  if (!result.ok) return toast(procErrText(result), 'error');
  if (result.data.status === 'draft') openRequestEditor(result.data);
  else openRequestReview(result.data);
}
