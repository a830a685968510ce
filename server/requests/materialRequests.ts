/*
 * Reports and changes the stock of the caller's company. Drums and cassette receipts are kept in
 * maps of the company record, and the handlers change these records in place. Crews may register
 * both and set a drum's status, while removing either and returning a drum are left to
 * administrators.
 */
import { DrumInput, DrumStatusInput, ReceiptInput } from '../../src/core/contracts/materials.ts';
import { request, requireAdmin, type SignedInCall } from '../http/request.ts';
import { found, nextVersion } from '../Refusal.ts';
import type { DrumRecord } from '../records/people.ts';
import { stockView } from '../views/stockView.ts';
import { companyOf } from './companyRequests.ts';

/** The company's stock of drums and cassettes. */
export const materialRequests = [
  request('GET /materials/summary', {}, (call) =>
    stockView(call.store, companyOf(call), call.query.get('projectId')),
  ),

  // Drum numbers aren't unique, since each supplier assigns their own.
  request('POST /materials/drums', {}, (call) => {
    const input = call.read(DrumInput);
    const { at, newId } = call.change();
    // The server's own fields come after the input, so the input can't override them.
    const drum = { ...input, id: newId(), createdAt: at, status: 'ACTIVE', version: 0 } as const;
    companyOf(call).drums.set(drum.id, drum);
    return {};
  }),

  request('PATCH /materials/drums/:drumId', {}, (call) => {
    const drum = drumOf(call);
    const { version, status } = call.read(DrumStatusInput);
    // Depends on the body, so the route can't be adminOnly. It runs before the record is touched.
    if (status === 'RETURNED') requireAdmin(call.user);
    // Must come before the status is set: an outdated version is refused here, and the drum stays
    // unchanged.
    drum.version = nextVersion(drum.version, version);
    drum.status = status;
    return {};
  }),

  request('DELETE /materials/drums/:drumId', { adminOnly: true }, (call) => {
    // The drum is marked and not deleted, because cables laid from it still refer to it and show
    // its number.
    drumOf(call).removedAt = call.change().at;
    return {};
  }),

  request('POST /materials/cassettes/receipts', {}, (call) => {
    const input = call.read(ReceiptInput);
    const { at, newId, userId } = call.change();
    const receipt = { ...input, id: newId(), createdAt: at, createdById: userId };
    companyOf(call).cassetteReceipts.set(receipt.id, receipt);
    return {};
  }),

  request('DELETE /materials/cassettes/receipts/:receiptId', { adminOnly: true }, (call) => {
    const { cassetteReceipts } = companyOf(call);
    // Deleting an unknown key from a map does nothing, so found is needed to refuse an unknown
    // receipt. Unlike a drum, the receipt is gone for good.
    cassetteReceipts.delete(found(cassetteReceipts.get(call.param('receiptId'))).id);
    return {};
  }),
];

/** Finds a drum that hasn't been removed from the stock. */
function drumOf(call: SignedInCall): DrumRecord {
  const drum = found(companyOf(call).drums.get(call.param('drumId')));
  // A removed drum is treated like an unknown id, so the requests for changing and removing drums
  // refuse both in the same way.
  return found(drum.removedAt === undefined ? drum : undefined);
}
