export type PaymentChannel = 'mobile_money' | 'bank' | 'card';

/** What a clearing client sees of one job. */
export interface ClearingSnapshot {
  job: {
    jobNumber?: string;
    clientName?: string;
    portPoint?: string;
    containerNumber?: string;
    awbNumber?: string;
    blNumber?: string;
    status?: string;
  };
  finance?: { openBalanceAmount?: number };
  payment?: { canRequestPayment?: boolean; suggestedAmount?: number };
  packages?: {
    packageNumber?: string;
    containerNumber?: string;
    description?: string;
    gateStatus?: string;
    status?: string;
  }[];
  milestones?: {
    milestoneType?: string;
    status?: string;
    tansadNumber?: string;
    referenceNumber?: string;
    completedAt?: string;
    plannedAt?: string;
  }[];
  charges?: { chargeName?: string; totalAmount?: number; status?: string }[];
  ledger?: {
    entryDate?: string;
    entryType?: string;
    reference?: string;
    debitAmount?: number;
    creditAmount?: number;
  }[];
  generatedAt?: string;
}

export interface RentalSearch {
  pickupAt: string;
  returnAt: string;
  rentalType?: string;
  vehicleType?: string;
}

export interface VehicleOffer {
  vehicleId: string;
  plateNumber?: string;
  make?: string;
  model?: string;
  vehicleType?: string;
  rentalType?: string;
  ratePlanName?: string;
  estimatedTotalAmount?: number;
  depositAmount?: number;
}

export interface Availability extends RentalSearch {
  vehicles?: VehicleOffer[];
  durationDays?: number;
}

export interface BookingRequest extends RentalSearch {
  vehicleId: string;
  customerName: string;
  phone: string;
  email: string;
  depositMethod: string;
  kycDocuments: { documentType: string; documentNumber: string; expiryDate: string; documentRef: string }[];
}

/** Sent only when the desk's link names the company. */
interface OfDesk {
  company?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /** Production: the link of a job that was given to another client is refused. */
    'GET /tarvolt360/customer-portal/clearing': { query: { token: string }; reply: ClearingSnapshot };
    'POST /tarvolt360/customer-portal/clearing/payments/request': {
      query: { token: string };
      body: { amount: number; provider: PaymentChannel };
    };
    'GET /tarvolt360/customer-portal/rental/availability': { query: RentalSearch & OfDesk; reply: Availability };
    'POST /tarvolt360/customer-portal/rental/booking-requests': {
      query: OfDesk;
      body: BookingRequest;
      reply: { booking?: { bookingNumber?: string } };
    };
  }
}
