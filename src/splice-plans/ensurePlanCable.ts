import { z } from 'zod';
import { apiPath, joinPaths } from '../core/api/apiPath.ts';
import { type ServerWrite, sendWrite, serverWrite } from '../core/api/serverWrite.ts';
import type { PlanCableRole } from '../core/contracts/enumerations.ts';
import { Version } from '../core/contracts/fields.ts';
import type { PlanCableInput, PlanningContext } from '../core/contracts/planning.ts';
import { type PlanKind, planKinds } from './planKinds.ts';

interface PlanCable {
  readonly projectId: string;
  readonly planKind: PlanKind;
  readonly planId: string;
  readonly context: Pick<PlanningContext, 'roles'>;
  readonly connectionId: string;
  /** On which side of a closure it is; a POP's plan doesn't tell. */
  readonly role: PlanCableRole;
  /** Of the plan. */
  readonly version: Version;
}

const Answer = z.object({ version: Version });

/** Includes a cable in a draft unless it is there already. Gives the plan version that the next write carries. */
export async function ensurePlanCable(
  wanted: PlanCable,
  send: (write: ServerWrite) => Promise<unknown> = sendWrite,
): Promise<Version> {
  const { projectId, planKind, planId, context, connectionId, role, version } = wanted;
  const isPop = planKind === 'Pop';
  const isIncluded = context.roles.some(
    (included) => included.connectionId === connectionId && (isPop || included.role === role),
  );
  if (isIncluded) return version;
  const path = joinPaths(planKinds[planKind].planPath(projectId, planId), apiPath`/cables/${connectionId}`);
  const body = isPop ? { version } : { version, role };
  return Answer.parse(await send(serverWrite<PlanCableInput>('PUT', path, body))).version;
}
