/*
 * Fills a demo company with two rate plans and four hires, each left at a different stage.
 * Everything is posted through the API, in the order in which a real hire would go, because the
 * later records need the booking's id and the state that earlier ones left behind. The loop moves
 * to the next hire as soon as the stage is reached. The vehicles have to exist first, since they
 * are looked up by model.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { recordsOf } from '../fleet-store.ts';
import { vehiclesDemo } from '../vehicles-demo.ts';

/**
 * Each row holds customer, phone, model, pickup in days from today, length in days, and the stage
 * to stop at. The first hire, -16 and 4, ended twelve days ago; the second, -3 and 7, is due back
 * in four days. The models must match those of the vehicles demo.
 */
const HIRES = [
  ['Grace Mwakasege', '0754 220 913', 'RAV4', -16, 4, 'returned'],
  ['Serengeti Trails Ltd', '0767 804 455', 'Land Cruiser Prado', -3, 7, 'active'],
  ['Tumaini Choir', '0713 671 208', 'Hiace', 4, 2, 'confirmed'],
  ['Daniel Shayo', '0784 339 170', 'Premio', 8, 3, 'draft'],
] as const;

/**
 * Six o'clock in UTC is nine in the morning at UTC+3, the time in East Africa.
 */
const atNine = (days: number) => `${addDays(today(), days)}T06:00:00.000Z`;

export const rentalDemo = defineDemo({
  name: 'fleet-rental',
  needs: [vehiclesDemo],
  async fill({ api, context }) {
    const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
    const idOf = (model: string) => recordsOf('vehicle').findBy(context, { model })?.vehicleId;
    // The first plan is for one vehicle, the second for any that fits its vehicle type and rental
    // type.
    await post('rental-rate-plans', {
      name: 'Prado safari',
      vehicleId: idOf('Land Cruiser Prado'),
      dailyRate: 250_000,
      depositAmount: 500_000,
    });
    await post('rental-rate-plans', {
      name: 'Town saloon',
      vehicleType: 'sedan',
      rentalType: 'self_drive',
      dailyRate: 100_000,
      depositAmount: 200_000,
    });

    for (const [index, [customerName, phone, model, start, days, stage]] of HIRES.entries()) {
      const isDraft = stage === 'draft';
      const hire = {
        customerName,
        phone,
        vehicleId: idOf(model),
        pickupAt: atNine(start),
        returnAt: atNine(start + days),
        rentalType: 'self_drive',
        depositAmount: 200_000,
      };
      // Hires that end up active or returned are posted as `confirmed` too; the checks further
      // down take them on from there.
      const { bookingId } = await post<RecordOf<'rental_booking'>>('rental-bookings', {
        ...hire,
        status: isDraft ? 'draft' : 'confirmed',
        insuranceCoverage: 'comprehensive',
        coverageVerified: !isDraft,
      });
      // The number is made from the phone, so it differs from hire to hire: `0754 220 913` loses
      // its spaces and first four digits and becomes `4002220913`.
      const { kycDocumentId } = await post<RecordOf<'rental_kyc_document'>>('rental-kyc-documents', {
        bookingId,
        documentType: 'driver_license',
        documentNumber: `4002${phone.replaceAll(' ', '').slice(4)}`,
        expiryDate: addDays(today(), 400),
      });
      if (isDraft) continue;
      await post('rental-kyc/verify', { kycDocumentId });
      // The hire that is only confirmed still waits for its deposit. The ones that went further
      // have it in hand.
      await post('rental-deposits', {
        bookingId,
        amount: 200_000,
        method: 'mobile_money',
        status: stage === 'confirmed' ? 'requested' : 'held',
      });
      if (stage === 'confirmed') continue;
      await post('rental-contracts', { bookingId, signedByName: customerName, signedAt: hire.pickupAt });
      await post('rental-extras', { bookingId, name: 'CDW — Standard', quantity: days, unitAmount: 25_000 });
      // Two hires get this far, with 61,240 and 83,625 on the clock. The return below must not
      // show less than its handover: 61,905 means that the first hire ran 665.
      await post('handover-checks', {
        bookingId,
        mileage: 61_240 + index * 22_385,
        fuelLevel: 'full',
        exteriorCondition: 'No marks',
        interiorCondition: 'Clean',
      });
      if (stage === 'active') continue;
      await post('return-checks', {
        bookingId,
        returnedAt: hire.returnAt,
        mileage: 61_905,
        fuelLevel: '3/4',
        exteriorCondition: 'Dent in the rear bumper',
      });
      await post('rental-damage-maps', {
        bookingId,
        checkType: 'return',
        completedAt: hire.returnAt,
        zones: [
          { zone: 'front', severity: 'none' },
          { zone: 'rear', severity: 'moderate', note: 'Dent, left corner' },
        ],
      });
      // The customer is charged 500,000 of the estimated 780,000, the same sum that the claim
      // below gives as the deductible.
      await post('damage-records', {
        bookingId,
        description: 'Dent in the rear bumper',
        severity: 'moderate',
        estimatedChargeAmount: 780_000,
        customerChargeAmount: 500_000,
      });
      await post('insurance-claims', {
        bookingId,
        claimType: 'own_damage',
        insurer: 'Jubilee Insurance',
        policyNumber: 'JI-MV-88412',
        claimAmount: 780_000,
        deductibleAmount: 500_000,
      });
    }
  },
});
