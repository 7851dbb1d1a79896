/*
 * Fills a demo company with locations, a dispatcher's role, cars for hire and lorries with their
 * drivers. It posts to the same routes that users call, so the records pass the registers' checks
 * and get their derived fields. Cars are posted directly, whereas a lorry comes into being through
 * its driver's plate and gets its details in a second request.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { members } from '#server/platform/company/members.ts';
import { defineDemo } from '#server/platform/demo.ts';

/**
 * Read by position in fill: plate, make, model, year, type, then the driver's name and phone. A
 * new column has to be added to the destructuring there as well.
 */
const LORRIES = [
  ['T 482 DKL', 'Scania', 'R460', 2019, 'Truck', 'Hamisi Mrisho', '0754 310 482'],
  ['T 915 DPC', 'Sinotruk', 'Howo 371', 2021, 'Tipper', 'Elias Mollel', '0713 402 915'],
  ['T 207 DNB', 'Mitsubishi', 'Fuso Fighter', 2018, 'Truck', 'Salum Ngonyani', '0784 550 207'],
  ['T 663 DTA', 'Isuzu', 'NPR', 2020, 'Box truck', 'Godfrey Massawe', '0767 118 663'],
] as const;

/**
 * The last column is the daily rate; the weekly one is worked out from it.
 */
const CARS = [
  ['T 118 EAB', 'Toyota', 'Land Cruiser Prado', 2021, 'SUV', 'diesel', 250_000],
  ['T 734 DZX', 'Toyota', 'RAV4', 2020, 'SUV', 'petrol', 130_000],
  ['T 350 DYK', 'Toyota', 'Hiace', 2019, 'Van', 'diesel', 180_000],
  ['T 529 ECD', 'Toyota', 'Premio', 2018, 'Sedan', 'petrol', 100_000],
] as const;

export const vehiclesDemo = defineDemo({
  name: 'fleet-vehicles',
  async fill({ api, context }) {
    await api.post('/api/tarvolt360/locations', {
      name: 'Kurasini Yard',
      type: 'garage',
      city: 'Dar es Salaam',
      managerName: 'Rehema Kileo',
    });
    await api.post('/api/tarvolt360/locations', {
      name: 'Arusha Office',
      type: 'office',
      city: 'Arusha',
      managerName: 'Lomayani Laizer',
    });
    const dispatcher = members.findBy(context, { fullName: 'Hamisi Laizer' });
    // A company without this member simply gets no assignment.
    if (dispatcher)
      await api.post('/api/tarvolt360/role-assignments', { userId: dispatcher.userId, roleKey: 'fleet_dispatcher' });
    for (const [plateNumber, make, model, year, vehicleType, fuelType, dailyRate] of CARS) {
      // A week costs six days: a daily 250,000 gives 1,500,000.
      await api.post('/api/tarvolt360/vehicles', {
        plateNumber,
        make,
        model,
        year,
        vehicleType,
        fuelType,
        dailyRate,
        weeklyRate: dailyRate * 6,
        color: 'White',
      });
    }
    for (const [index, [plateNumber, make, model, year, vehicleType, fullName, phone]] of LORRIES.entries()) {
      // The plate isn't registered yet, so the driver's save creates the vehicle, as 'own' because
      // the driver is an employee. The phone without its spaces and first four digits completes
      // the licence number: 0754 310 482 gives 4001310482. Expiry falls 210, 305, 400 and 495 days
      // ahead.
      const { driverId, defaultVehicleId } = await api.post<RecordOf<'driver'>>('/api/tarvolt360/drivers', {
        fullName,
        phone,
        engagement: 'employee',
        licenceClass: 'E',
        licenceNumber: `4001${phone.replaceAll(' ', '').slice(4)}`,
        licenceExpiresAt: addDays(today(), 210 + index * 95),
        defaultPlateNumber: plateNumber,
      });
      // Needs the vehicle id from the driver's answer, so the two requests can't be swapped or run
      // side by side.
      await api.post('/api/tarvolt360/vehicles/update', {
        vehicleId: defaultVehicleId,
        make,
        model,
        year,
        vehicleType,
        fuelType: 'diesel',
        usesFuel: true,
        currentDriverEmployeeId: driverId,
        currentDriverName: fullName,
      });
    }
  },
});
