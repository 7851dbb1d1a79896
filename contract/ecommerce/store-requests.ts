import type { OfTenant } from '../requests.ts';
import type {
  ListedProduct,
  Loose,
  OnlineStore,
  OrderStatus,
  ProductTexts,
  ReviewStatus,
  StoreCategory,
  StoreCoupon,
  StoreCustomer,
  StoreOrder,
  StorePage,
  StoreReview,
  StoreStatus,
  StoreTheme,
} from './records.ts';
import type { ListedShippingZone } from './shipping-zone.ts';
import type { ThemeDesign, ThemeValues } from './themes.ts';

type Texts<Name extends string> = Record<Name, string>;

type StoreSetup = OfTenant &
  Texts<'storeName' | 'storeSlug' | 'description' | 'contactEmail' | 'contactPhone' | 'customDomain'> &
  Texts<'seoTitle' | 'seoDescription'> & { storeStatus: StoreStatus };

type WholeTheme = Omit<ThemeValues, 'darkMode'> & Texts<'darkModeBg' | 'darkModeFg' | 'darkModeCardBg'>;

type ProductChanges = Texts<'ecomTitle' | 'shortDescription' | 'fullDescription' | 'seoTitle' | 'seoDescription'> & {
  categoryId: string | null;
  images: string[];
  isVisible: boolean;
  isFeatured: boolean;
};

type CouponTerms = { code: string; type: string; value: number };

type Zone<Rate> = OfTenant & { name: string; regions: string[]; rates: Rate[] };

/** Only the local server's answers carry the note. */
type FromModel<Answer> = Answer & { sandboxNote?: string };

declare module '#contract/requests.ts' {
  interface Requests {
    /** The shop that the public sees. Only its address is ours: its forms are the server's own. */
    'GET /ecommerce/store/:slug/': { query: Record<string, string>; reply: Blob };
    'GET /ecommerce/store/:slug/pages/:page': { reply: Blob };
    /**
     * Production: goods whose price has changed since the page showed it are not ordered until the visitor has seen it.
     * A coupon of a fixed amount is our own `fixedDiscount` on the invoice's lines, so that it stays that amount when the
     * order is changed.
     */
    'POST /ecommerce/store/:slug/orders': { form: Record<string, string>; reply: Blob; own: true };
    'POST /ecommerce/store/:slug/reviews': { form: Record<string, string>; reply: Blob; own: true };

    'GET /ecommerce/stores': {
      query: OfTenant;
      reply: Loose<{ store: OnlineStore; theme: StoreTheme }>;
      own: true;
    };
    'POST /ecommerce/stores': { body: StoreSetup; reply: OnlineStore };
    'PUT /ecommerce/stores/:storeId': {
      body: StoreSetup | (OfTenant & { store_status: 'published' });
      reply: OnlineStore;
    };
    'PUT /ecommerce/stores/:storeId/theme': {
      body: OfTenant & { themeKey: string } & (WholeTheme | ThemeDesign);
      reply: StoreTheme;
    };
    'GET /ecommerce/stores/validate-domain': {
      query: { domain: string };
      reply: { status?: string; message?: string };
    };
    'POST /ecommerce/suggest-theme': {
      body: { businessType: string; storeName?: string | undefined };
      reply: FromModel<ThemeDesign>;
    };

    'GET /ecommerce/products': { query: OfTenant; reply: { products?: ListedProduct[] } };
    'POST /ecommerce/products': {
      body: OfTenant & {
        inventoryItemId: string;
        ecomTitle: string;
        isVisible: boolean;
        categoryId?: string | undefined;
      };
    };
    'PUT /ecommerce/products/:productId': { body: OfTenant & ProductChanges };
    /** Stores the texts that it answers. */
    'POST /ecommerce/products/:productId/enrich': { body: {}; reply: FromModel<{ product?: ProductTexts }> };
    'POST /ecommerce/product-images/upload': { query: OfTenant; form: { file: Blob }; reply: { url?: string } };

    'GET /ecommerce/categories': { query: OfTenant; reply: { categories?: StoreCategory[] } };
    'POST /ecommerce/categories': { body: OfTenant & { name: string } };
    'POST /ecommerce/categories/sync-from-inventory': { body: OfTenant };

    /**
     * Production: `kept_amount` is our own. It says what Accounting has kept of the order: what was paid, without what was
     * returned. A customer's `total_spent` adds it up, and an order that was returned whole is `credited`, not `paid`.
     * `items` and our own `services` are what the order's invoice holds by now, also after it was changed there.
     */
    'GET /ecommerce/orders': { query: OfTenant; reply: { orders?: StoreOrder[] } };
    /**
     * Production: `paid_amount` is our own. It says what has been paid for the order and not refunded. An order is not
     * cancelled while its unpaid invoice can't be voided, because TRA has its receipt or its month is locked: that is
     * credited first.
     */
    'PUT /ecommerce/orders/:orderId/status': {
      body: OfTenant & { status: OrderStatus };
      reply: { paid_amount?: number };
    };
    /**
     * Production: while nothing is paid on an order that was not shipped, this does what cancelling does: its invoice is
     * voided, the goods are back in stock, and its coupon can be used again.
     */
    'DELETE /ecommerce/orders/:orderId': {};

    'GET /ecommerce/customers': { query: OfTenant; reply: { customers?: StoreCustomer[] } };
    'PUT /ecommerce/customers/:customerId': {
      body: OfTenant & { fullName: string; phoneNumber: string; isActive: boolean };
    };
    /** Production: refused while an order of theirs is neither delivered nor cancelled, as that needs their phone number. */
    'DELETE /ecommerce/customers/:customerId': {};

    'GET /ecommerce/coupons': { query: OfTenant; reply: { coupons?: StoreCoupon[] }; own: true };
    'POST /ecommerce/coupons': {
      body: OfTenant & CouponTerms & { minimumOrderAmount?: number | undefined; maximumUses?: number | undefined };
    };
    'PUT /ecommerce/coupons/:couponId': { body: OfTenant & Partial<CouponTerms> & { is_active: boolean } };
    'DELETE /ecommerce/coupons/:couponId': {};

    'GET /ecommerce/reviews': { query: OfTenant & { status?: string }; reply: { reviews?: StoreReview[] } };
    'PUT /ecommerce/reviews/:reviewId': { body: OfTenant & { status: ReviewStatus }; own: true };
    'DELETE /ecommerce/reviews/:reviewId': { own: true };

    'GET /ecommerce/shipping-zones': { query: OfTenant; reply: { shippingZones?: ListedShippingZone[] } };
    'POST /ecommerce/shipping-zones': {
      body: Zone<{ methodName: string; price: number; estimatedDays?: string | null }>;
    };
    'PUT /ecommerce/shipping-zones/:zoneId': {
      body: Zone<{ method_name: string; price: number; estimated_days: string }>;
    };
    /** Settings sends no query. */
    'DELETE /ecommerce/shipping-zones/:zoneId': { query: Partial<OfTenant> };
    'GET /ecommerce/pickup': { query: OfTenant; reply: { isOffered: boolean }; own: true };
    'PUT /ecommerce/pickup': { body: OfTenant & { isOffered: boolean }; own: true };

    'GET /ecommerce/pages': { query: OfTenant; reply: { pages?: StorePage[] } };
    'POST /ecommerce/pages': { body: OfTenant & { title: string; content: string } };
    'PUT /ecommerce/pages/:pageId': {
      body: OfTenant & ({ showInFooter: boolean } | { title: string; content: string; is_published: boolean });
    };
    'DELETE /ecommerce/pages/:pageId': { own: true };
    /** With a title it only answers the content; without one it stores a new page. */
    'POST /ecommerce/generate-page': {
      body: OfTenant & { pageType: string; title?: string; prompt?: string | undefined };
      reply: FromModel<{ title?: string; content?: string }>;
    };
  }
}
