/** The store's replies may leave out any field, and spell several in two ways. */
export type Loose<Fields> = { [Name in keyof Fields]?: Fields[Name] | null | undefined };

export const ORDER_STATUSES = ['pending', 'processing', 'shipped', 'delivered', 'cancelled'] as const;
export const REVIEW_STATUSES = ['pending', 'approved', 'rejected'] as const;
export const COUPON_TYPES = ['percentage', 'fixed'] as const;

export type OrderStatus = (typeof ORDER_STATUSES)[number];
export type ReviewStatus = (typeof REVIEW_STATUSES)[number];
/** The goods have left the store. */
export const isSentOut = (status: string) => ['shipped', 'delivered'].includes(status);

export type StoreStatus = 'published' | 'draft';

export const MAX_PICTURE_BYTES = 10 * 1024 * 1024;

export type OnlineStore = { store_id: string } & Loose<{
  store_slug: string;
  store_name: string;
  store_status: string;
  theme_key: string;
  custom_domain: string;
  description: string;
  contact_email: string;
  contact_phone: string;
  seo_title: string;
  seo_description: string;
}>;

export type StoreTheme = Loose<{
  theme_key: string;
  primary_color: string;
  accent_color: string;
  secondary_color: string;
  danger_color: string;
  background_color: string;
  font_family: string;
  show_banner: boolean;
  banner_text: string;
  tagline: string;
  hero_subtitle: string;
  cta_text: string;
  /** Dark mode is on while this is not empty. */
  dark_mode_bg: string;
}>;

export type ProductTexts = Loose<{
  short_description: string;
  full_description: string;
  seo_title: string;
  seo_description: string;
}>;

export type StoreProduct = { product_id: string } & ProductTexts &
  Loose<{
    inventory_item_id: string;
    ecom_title: string;
    slug: string;
    images: string[];
    category_id: string;
    is_visible: boolean;
    is_featured: boolean;
    /** These follow the item. A server that leaves them out has them looked up in the catalogue. */
    sku: string;
    categoryName: string;
    sellingPrice: number;
    quantity: number;
  }>;

/** A server that joins the item itself may spell its fields in these ways too. */
export type ListedProduct = Partial<StoreProduct> &
  Loose<{
    productId: string;
    name: string;
    title: string;
    category: string;
    price: number;
    unitPrice: number;
    stock: number;
    /** "active" while it is shown in the store. */
    status: string;
  }>;

type Stamped = Loose<{ created_at: string; createdAt: string }>;

export type StoreOrder = Stamped &
  Loose<{
    order_id: string;
    id: string;
    order_number: string;
    customer_id: string;
    customerId: string;
    customer_name: string;
    customerName: string;
    customer: string;
    /** The lines, or their JSON text. */
    items: string | Loose<{ title: string; name: string; quantity: number | string }>[];
    /** What its invoice charges beside the goods, such as the delivery. */
    services: string[];
    total_amount: number | string;
    total: number | string;
    kept_amount: number;
    payment_method: string;
    paymentMethod: string;
    payment_status: string;
    paymentStatus: string;
    order_status: string;
    status: string;
  }>;

export type StoreCustomer = Stamped &
  Loose<{
    customer_id: string;
    customerId: string;
    id: string;
    full_name: string;
    name: string;
    firstName: string;
    email: string;
    phone_number: string;
    phone: string;
    order_count: number;
    total_spent: number;
    is_active: boolean;
  }>;

export type StoreCoupon = Loose<{
  coupon_id: string;
  id: string;
  code: string;
  type: string;
  value: number;
  maximum_uses: number;
  limit: number;
  used_count: number;
  uses: number;
  valid_from: string;
  validFrom: string;
  valid_to: string;
  validUntil: string;
  is_active: boolean;
  active: boolean;
}>;

export type StoreReview = { review_id: string } & Loose<{
  product_name: string;
  product_slug: string;
  product_id: string;
  customer_name: string;
  customer_email: string;
  is_verified_buyer: boolean;
  rating: number;
  title: string;
  body: string;
  status: string;
  created_at: string;
}>;

export type StoreCategory = { category_id: string } & Loose<{
  name: string;
  slug: string;
  productCount: number;
  is_visible: boolean;
}>;

export type StorePage = { page_id: string } & Loose<{
  title: string;
  name: string;
  slug: string;
  content: string;
  is_published: boolean;
  show_in_footer: boolean;
}>;

export function ratingStars(rating: number): string {
  return Array.from({ length: 5 }, (_, star) => (star < rating ? '★' : '☆')).join('');
}
