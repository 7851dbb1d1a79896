/*
 * Opens the dialog that edits one store product, and merges texts written by AI into the open
 * form. Such texts arrive in two ways: as the reply to the Rewrite button, or through the shared
 * product list when a bulk run or a reload changes it. Both end in `bringIn`, which compares three
 * versions of each text, so the member's own typing is not overwritten. Saving sends the whole
 * form.
 */
import { Sparkles } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import type { ProductTexts, StoreProduct } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { storeData } from '../store-data.ts';
import { failedToSave, STORE_WORDS, withNote } from '../store-words.ts';
import { replacesWarning, rewriteOne } from './ai-writing.tsx';
import { CategoryField } from './category-field.tsx';
import { PicturesField } from './pictures-field.tsx';
import { products } from './product-data.ts';

/**
 * These names must match the keys of `textsOf`, since `bringIn` uses them to walk over the texts.
 */
const TEXTS = ['shortDescription', 'fullDescription', 'seoTitle', 'seoDescription'] as const;

/**
 * A missing text becomes an empty string, as in the form. Otherwise undefined and an empty field
 * would count as different when the versions are compared.
 */
const textsOf = (product: ProductTexts) => ({
  shortDescription: product.short_description ?? '',
  fullDescription: product.full_description ?? '',
  seoTitle: product.seo_title ?? '',
  seoDescription: product.seo_description ?? '',
});

/**
 * A product without `is_visible` counts as visible, and one without `is_featured` as not featured.
 * The first values, the edited record and the later resets all use this mapping, so they can be
 * compared.
 */
const valuesOf = (product: StoreProduct) => ({
  ...textsOf(product),
  ecomTitle: product.ecom_title ?? '',
  categoryId: product.category_id ?? '',
  images: product.images ?? [],
  isVisible: product.is_visible !== false,
  isFeatured: Boolean(product.is_featured),
});

type WrittenTexts = ReturnType<typeof textsOf>;
type ProductForm = FormState<ReturnType<typeof valuesOf>>;

/** Brings in what the AI wrote, except where the member has typed since the form held `before`. */
function bringIn(written: WrittenTexts, form: ProductForm, before: WrittenTexts): void {
  const next = { ...form.values };
  // If the text was A and the AI wrote B, a field that still holds A takes B, while one that the
  // member changed to C keeps C.
  const changed = TEXTS.filter((name) => written[name] !== before[name] && next[name] === before[name]);
  for (const name of changed) next[name] = written[name];
  // Unsaved edits have to stay marked as such, so a dirty form gets the values through `set`. A
  // form without edits is reset, and the new texts become its starting point.
  if (form.dirty.value) form.set(next);
  else if (changed.length > 0) form.reset(next);
}

async function rewrite(product: StoreProduct, form: ProductForm): Promise<void> {
  const { ecomTitle, shortDescription, fullDescription } = form.values;
  if (!ecomTitle.trim()) return toast(lang('Enter a product name first', 'Weka jina la bidhaa kwanza'), 'error');
  // Looks at the stored texts and at those in the form, so a description that is typed but not
  // saved also leads to the question.
  const isDescribed = product.short_description || product.full_description || shortDescription || fullDescription;
  const question = lang('Rewrite the descriptions of this product?', 'Andika upya maelezo ya bidhaa hii?');
  if (isDescribed && !(await vxConfirm(`${question} ${replacesWarning()}`))) return undefined;

  // Taken after the question and before the request. What is typed during the wait then differs
  // from `before` and is kept.
  const before = form.values;
  const result = await rewriteOne(product, ecomTitle);
  if (!result.ok) {
    const opening = lang('AI enrichment failed: ', 'AI imeshindwa kuboresha: ');
    return toast(
      failureText(result, { opening, order: ['detail', 'message', 'error'], fallback: STORE_WORDS.error() }),
      'error',
    );
  }
  // A successful reply may still lack the product, and `textsOf` could not read its fields.
  if (!result.data.product) return toast(lang('AI returned no data', 'AI haikurudisha chochote'), 'error');
  // If the shared list has already brought these texts in, the fields no longer equal `before` and
  // none is changed again.
  bringIn(textsOf(result.data.product), form, before);
  const done = lang('AI rewrote the description. Review and save.', 'AI imeandika upya maelezo. Kagua kisha uhifadhi.');
  return toast(withNote(done, result.data));
}

/** The AI may still be writing for a product that was just imported. */
function useWrittenTexts(product: StoreProduct, form: ProductForm): void {
  // Undefined while the list is not loaded or no longer holds the product; the effect then does
  // nothing.
  const listed = products.data?.find(({ product_id: productId }) => productId === product.product_id);
  // Remembers the texts last seen in the list, beginning with those the dialog was opened with. It
  // is a ref because changing it need not draw the form again.
  const shown = useRef(textsOf(product));
  useEffect(() => {
    if (!listed) return;
    // Both versions are taken before the ref moves on. In the other order `before` would equal
    // `written`, and no text would ever count as changed.
    const [before, written] = [shown.current, textsOf(listed)];
    shown.current = written;
    bringIn(written, form, before);
    // What was typed over the AI's text stands against that text now, not against the one before it.
    const typed = form.values;
    // A form without edits has had all it needs from `bringIn`.
    if (!form.dirty.value) return;
    // The order matters: the reset makes the listed product the new starting point, and the typed
    // values are then put back over it. The other way round, the reset would wipe them.
    form.reset(valuesOf(listed));
    form.set(typed);
  }, [listed]);
}

export function editProduct(product: StoreProduct) {
  return openFormDialog({
    id: 'editProductModal',
    title: lang('Edit Product', 'Hariri Bidhaa'),
    size: 'large',
    initial: valuesOf(product),
    record: editedRecord(products, 'product_id', product, valuesOf),
    // The form keeps "No category" as an empty string, which goes to the server as null.
    submit: (values) =>
      storeData.call('PUT /ecommerce/products/:productId', {
        params: { productId: product.product_id },
        body: { ...values, categoryId: values.categoryId || null },
      }),
    success: lang('Product saved', 'Bidhaa imehifadhiwa'),
    failure: failedToSave(),
    body(form) {
      // This is a hook, so it has to run on every render of the body and must not be put behind a
      // condition.
      useWrittenTexts(product, form);
      return (
        <>
          <TextField
            id="editProdTitle"
            field={form.fields.ecomTitle}
            label={lang('Store title', 'Jina dukani')}
            maxLength={254}
          />
          <CategoryField field={form.fields.categoryId} />
          <SwitchField id="editProdVisible" field={form.fields.isVisible} label={lang('Visible', 'Inaonekana')} />
          <SwitchField id="editProdFeatured" field={form.fields.isFeatured} label={lang('Featured', 'Imeangaziwa')} />
          <TextAreaField
            id="editProdShortDesc"
            field={form.fields.shortDescription}
            label={lang('Short description', 'Maelezo mafupi')}
            rows={2}
          />
          <TextAreaField
            id="editProdFullDesc"
            field={form.fields.fullDescription}
            label={lang('Full description', 'Maelezo kamili')}
            rows={4}
          />
          <Row>
            <Button icon={Sparkles} onClick={() => rewrite(product, form)}>
              {lang('Rewrite with AI', 'Andika upya kwa AI')}
            </Button>
          </Row>
          <PicturesField field={form.fields.images} />
          <FieldSet legend={lang('Search engines', 'Injini za utafutaji')} columns={1}>
            <TextField
              id="editProdSeoTitle"
              field={form.fields.seoTitle}
              label={STORE_WORDS.seoTitle()}
              maxLength={254}
            />
            <TextAreaField
              id="editProdSeoDesc"
              field={form.fields.seoDescription}
              label={STORE_WORDS.seoDescription()}
              rows={2}
            />
          </FieldSet>
        </>
      );
    },
  });
}
