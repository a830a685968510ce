/*
 * Gives each test control a request of its own, so that a browser test can switch faults, limits,
 * access and sessions on the running server. A request runs through onSwitch, which checks the
 * body against the contract beside the name and then calls the control.
 */
import { z } from 'zod';
import { publicRequest } from '../http/request.ts';
import { AndroidOffer, InjectedFault, OperationRefusal, type TestControls } from '../TestControls.ts';

/**
 * Accepts whatever body is sent, for controls that take no input.
 */
const nothing = z.unknown();
const projectInput = z.strictObject({ projectId: z.string() });
const accessInput = z.strictObject({ projectId: z.string(), login: z.string() });
const loginInput = z.strictObject({ login: z.string() });
/**
 * Null is a valid value here, as in the offer and the time below, but the key itself must be sent:
 * an empty object is refused.
 */
const photoInput = z.strictObject({ deliveryStatus: z.string().nullable() });
const offerInput = z.strictObject({ offer: AndroidOffer.nullable() });
const timeInput = z.strictObject({ milliseconds: z.int().nullable() });

/** Makes the test controls available to tests that run in a browser. */
export const testRequests = [
  onSwitch('disturb', InjectedFault, (testControls, input) => testControls.injectFault(input)),
  onSwitch('calm', nothing, (testControls) => testControls.calm()),
  onSwitch('refuseOperations', OperationRefusal, (testControls, input) =>
    testControls.refuseOperations(input),
  ),
  onSwitch('omitResult', nothing, (testControls) => testControls.omitResult()),
  onSwitch('holdPhotos', photoInput, (testControls, input) => testControls.holdPhotos(input.deliveryStatus)),
  onSwitch('limitPackages', timeInput, (testControls, input) =>
    testControls.limitPackages(input.milliseconds),
  ),
  onSwitch('limitAnalyses', timeInput, (testControls, input) =>
    testControls.limitAnalyses(input.milliseconds),
  ),
  onSwitch('offerAndroidUpdate', offerInput, (testControls, input) =>
    testControls.offerAndroidUpdate(input.offer),
  ),
  onSwitch('trashProject', projectInput, (testControls, input) => testControls.trashProject(input.projectId)),
  onSwitch('restoreProject', projectInput, (testControls, input) =>
    testControls.restoreProject(input.projectId),
  ),
  onSwitch('withdrawAccess', accessInput, (testControls, input) =>
    testControls.withdrawAccess(input.projectId, input.login),
  ),
  onSwitch('giveAccess', accessInput, (testControls, input) =>
    testControls.giveAccess(input.projectId, input.login),
  ),
  onSwitch('endSession', loginInput, (testControls, input) => testControls.endSession(input.login)),
];

/**
 * Builds one request from a name, so 'calm' becomes POST /test/calm. Input is inferred from the
 * contract, which makes the compiler check that a control is called with the fields its contract
 * provides.
 */
function onSwitch<Input>(
  name: string,
  contract: z.ZodType<Input>,
  turn: (testControls: TestControls, input: Input) => void,
) {
  return publicRequest(`POST /test/${name}`, {}, ({ testControls, read }) => {
    // The body is read before the control is called, so input that breaks the contract changes
    // nothing.
    turn(testControls, read(contract));
    return {};
  });
}
