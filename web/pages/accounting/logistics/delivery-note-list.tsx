/*
 * Shows the delivery notes. It supplies the wording, one column and the extra facts, and leaves
 * the table, the search, the row actions and the detail dialog to `ShipmentList`.
 */
import { lang } from '#core/language.ts';
import { textColumn } from '#ui/table/columns.tsx';
import { ShipmentList } from './shipment-list.tsx';
import { shippingMethods } from './shipping-methods.ts';

/**
 * `createAction` is the key of an action in this folder's `navigation`, so renaming one means
 * renaming the other.
 */
export function View() {
  const shipping = lang('Shipping', 'Usafirishaji');
  // The shipping method's column is hidden on phones, but the method is also among the facts of
  // the detail dialog, next to the tracking number and address that have no column at all.
  return (
    <ShipmentList
      type="delivery_note"
      id="tab-delivery-notes"
      title={lang('Delivery Notes', 'Hati za Uwasilishaji')}
      createAction="openNewDeliveryNoteModal"
      nouns={[lang('delivery note', 'hati ya uwasilishaji'), lang('delivery notes', 'hati za uwasilishaji')]}
      search={lang('Search delivery notes…', 'Tafuta hati za uwasilishaji…')}
      searchId="dnSearchFilter"
      numberHeader={lang('DN #', 'Namba')}
      dateHeader={lang('Delivery Date', 'Tarehe ya Kuwasilisha')}
      ownColumn={textColumn(shipping, (note) => shippingMethods.label(note.shippingMethod), { phone: 'hidden' })}
      ownFacts={(note) => [
        { label: shipping, value: shippingMethods.label(note.shippingMethod) },
        { label: lang('Tracking #', 'Namba ya Ufuatiliaji'), value: note.trackingNumber },
        { label: lang('Delivery Address', 'Anwani ya Kuwasilisha'), value: note.deliveryAddress },
      ]}
      deleting={{
        question: lang('Delete this delivery note?', 'Futa hati hii ya uwasilishaji?'),
        success: lang('Delivery note deleted.', 'Hati ya uwasilishaji imefutwa.'),
      }}
      empty={lang(
        'No delivery notes yet. Create your first delivery note.',
        'Bado hakuna hati za uwasilishaji. Tengeneza hati yako ya kwanza.',
      )}
    />
  );
}
