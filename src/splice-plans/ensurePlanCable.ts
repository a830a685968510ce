import { z } from 'zod';
import type { ServerWrite } from '../core/api/serverWrite.ts';
import type { PlanCableRole } from '../core/contracts/enumerations.ts';
import { Version } from '../core/contracts/fields.ts';
import type { PlanningContext } from '../core/contracts/planning.ts';
import { readAnswer } from '../core/contracts/readAnswer.ts';
import { includeCable } from './includeCable.ts';
import type { PlanKind } from './planKinds.ts';

interface PlanCable {
  readonly projectId: string;
  readonly planKind: PlanKind;
  readonly planId: string;
  readonly context: Pick<PlanningContext, 'roles'>;
  readonly connectionId: string;
  /** Whether the cable is incoming or outgoing at a closure. Ignored for POPs. */
  readonly role: PlanCableRole;
  /** The plan's version. */
  readonly version: Version;
}

const Answer = z.object({ version: Version });

/** Includes a cable in a draft unless it is already included. Returns the plan's version for the next write. */
export async function ensurePlanCable(
  wanted: PlanCable,
  send: (write: ServerWrite) => Promise<unknown>,
): Promise<Version> {
  const { projectId, planKind, planId, context, connectionId, role, version } = wanted;
  const isPop = planKind === 'Pop';
  const isIncluded = context.roles.some(
    (included) => included.connectionId === connectionId && (isPop || included.role === role),
  );
  if (isIncluded) return version;
  const place = { kind: planKind, projectId, planId, connectionId };
  return readAnswer(Answer, await send(includeCable(place, isPop ? { version } : { version, role }))).version;
}
