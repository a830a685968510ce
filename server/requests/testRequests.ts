import { z } from 'zod';
import { publicRequest } from '../http/request.ts';
import { AndroidOffer, Disturbance, OperationRefusal, type Switches } from '../Switches.ts';

const nothing = z.unknown();
const projectInput = z.strictObject({ projectId: z.string() });
const accessInput = z.strictObject({ projectId: z.string(), login: z.string() });
const loginInput = z.strictObject({ login: z.string() });
const photoInput = z.strictObject({ deliveryStatus: z.string().nullable() });
const offerInput = z.strictObject({ offer: AndroidOffer.nullable() });
const timeInput = z.strictObject({ milliseconds: z.int().nullable() });

/** The switches for tests that run in a browser. */
export const testRequests = [
  onSwitch('disturb', Disturbance, (switches, input) => switches.disturb(input)),
  onSwitch('calm', nothing, (switches) => switches.calm()),
  onSwitch('refuseOperations', OperationRefusal, (switches, input) => switches.refuseOperations(input)),
  onSwitch('omitResult', nothing, (switches) => switches.omitResult()),
  onSwitch('holdPhotos', photoInput, (switches, input) => switches.holdPhotos(input.deliveryStatus)),
  onSwitch('limitPackages', timeInput, (switches, input) => switches.limitPackages(input.milliseconds)),
  onSwitch('limitAnalyses', timeInput, (switches, input) => switches.limitAnalyses(input.milliseconds)),
  onSwitch('offerAndroidUpdate', offerInput, (switches, input) => switches.offerAndroidUpdate(input.offer)),
  onSwitch('trashProject', projectInput, (switches, input) => switches.trashProject(input.projectId)),
  onSwitch('restoreProject', projectInput, (switches, input) => switches.restoreProject(input.projectId)),
  onSwitch('withdrawAccess', accessInput, (switches, input) =>
    switches.withdrawAccess(input.projectId, input.login),
  ),
  onSwitch('giveAccess', accessInput, (switches, input) => switches.giveAccess(input.projectId, input.login)),
  onSwitch('endSession', loginInput, (switches, input) => switches.endSession(input.login)),
];

function onSwitch<Input>(
  name: string,
  contract: z.ZodType<Input>,
  turn: (switches: Switches, input: Input) => void,
) {
  return publicRequest(`POST /test/${name}`, {}, ({ switches, read }) => {
    turn(switches, read(contract));
    return {};
  });
}
