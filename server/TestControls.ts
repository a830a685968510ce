import { z } from 'zod';
import { endSessions } from './accounts/sessions.ts';
import type { Change } from './Change.ts';
import { moveToTrash, takeFromTrash } from './changes/changeTrash.ts';
import { found } from './Refusal.ts';
import type { ProjectRecord } from './records/project.ts';
import type { Store } from './Store.ts';

/**
 * A failure injected into the next requests whose method and path match. `path` is a regular expression for the
 * path below "/api", for example "/offline/batch$".
 */
export const InjectedFault = z.strictObject({
  method: z.string().optional(),
  path: z.string(),
  /** Number of matching requests that are answered normally before the first failure. */
  after: z.int().min(0).default(0),
  times: z.int().min(1).default(1),
  what: z.discriminatedUnion('type', [
    /** The request is carried out, then the connection closes without an answer. */
    z.strictObject({ type: z.literal('LOSE_ANSWER') }),
    /** The request is carried out, but a gateway's error page replaces the answer. */
    z.strictObject({ type: z.literal('GATEWAY_ERROR'), status: z.int().min(500).max(599).default(502) }),
    /** The connection closes before the request is carried out. */
    z.strictObject({ type: z.literal('HANG_UP') }),
    z.strictObject({ type: z.literal('NEVER_ANSWER') }),
    /** The request is carried out, but only half of the answer's body arrives while the connection stays open. */
    z.strictObject({ type: z.literal('STALL') }),
    z.strictObject({ type: z.literal('DELAY'), milliseconds: z.int().min(0) }),
    /** The request isn't carried out. Without a code, the body is a gateway's error page. */
    z.strictObject({
      type: z.literal('REFUSE'),
      status: z.int().min(400).max(599),
      code: z.string().optional(),
      retryAfter: z.int().optional(),
    }),
    /**
     * The request isn't carried out. The status is 200, with a hotspot's login page or an empty object as the body.
     */
    z.strictObject({ type: z.literal('PRETEND'), body: z.enum(['HTML', 'EMPTY_OBJECT']) }),
  ]),
});
export type InjectedFault = z.output<typeof InjectedFault>;

/** Refuses the next operations in batches, of one type or of any, without applying them. */
export const OperationRefusal = z.strictObject({
  operationType: z.string().optional(),
  times: z.int().min(1).default(1),
  status: z.int(),
  code: z.string().optional(),
});
export type OperationRefusal = z.output<typeof OperationRefusal>;

/** Not validated, so that tests can offer updates that a client must not accept. */
export const AndroidOffer = z.record(z.string(), z.unknown());
export type AndroidOffer = z.output<typeof AndroidOffer>;

/** Lets tests control the server. Only reachable over HTTP if the server was started with `forTests`. */
export class TestControls {
  readonly #store: Store;
  #disturbances: InjectedFault[] = [];
  #operationRefusals: OperationRefusal[] = [];
  #omittedResults = 0;
  #photoDelivery: string | null = null;
  #packageLifetime: number | null = null;
  #analysisTime: number | null = null;
  #androidOffer: AndroidOffer | null = null;
  #accepted: string[] | null = null;

  constructor(store: Store) {
    this.#store = store;
  }

  injectFault(disturbance: z.input<typeof InjectedFault>): void {
    this.#disturbances.push(InjectedFault.parse(disturbance));
  }

  /** Cancels all injected failures, refusals and omitted results that are still pending. */
  calm(): void {
    this.#disturbances = [];
    this.#operationRefusals = [];
    this.#omittedResults = 0;
  }

  refuseOperations(refusal: z.input<typeof OperationRefusal>): void {
    this.#operationRefusals.push(OperationRefusal.parse(refusal));
  }

  /** From now on, `accepted` lists the method and path of each successful write. */
  countWrites(): void {
    this.#accepted = [];
  }

  get accepted(): readonly string[] {
    return this.#accepted ?? [];
  }

  noteAnswer(method: string, path: string, status: number): void {
    if (method !== 'GET' && status < 400) this.#accepted?.push(`${method} ${path}`);
  }

  /** The next batch applies all its operations, but its answer lacks the last result. */
  omitResult(): void {
    this.#omittedResults += 1;
  }

  /** Sets the delivery status reported for uploaded photos, for example "PENDING". Null restores the normal one. */
  holdPhotos(deliveryStatus: string | null): void {
    this.#photoDelivery = deliveryStatus;
  }

  /** Sets the time after which packages expire. Null restores the normal one. */
  limitPackages(milliseconds: number | null): void {
    this.#packageLifetime = milliseconds;
  }

  /** Sets the duration of document analyses. Null restores the normal one. */
  limitAnalyses(milliseconds: number | null): void {
    this.#analysisTime = milliseconds;
  }

  /** Sets the update that the Android shell is offered. Null means that there is none. */
  offerAndroidUpdate(offer: AndroidOffer | null): void {
    this.#androidOffer = offer;
  }

  get photoDelivery(): string | null {
    return this.#photoDelivery;
  }

  get packageLifetime(): number | null {
    return this.#packageLifetime;
  }

  get analysisTime(): number | null {
    return this.#analysisTime;
  }

  get androidOffer(): AndroidOffer | null {
    return this.#androidOffer;
  }

  trashProject(projectId: string): void {
    const project = found(this.#store.records.projects.get(projectId));
    if (project.deletedAt === null) moveToTrash(project, this.#changeByOffice(project));
  }

  restoreProject(projectId: string): void {
    const project = found(this.#store.records.projects.get(projectId));
    if (project.deletedAt !== null) takeFromTrash(project, this.#changeByOffice(project));
  }

  withdrawAccess(projectId: string, login: string): void {
    found(this.#store.records.projects.get(projectId)).withdrawnUserIds.push(this.#userId(login));
  }

  giveAccess(projectId: string, login: string): void {
    const project = found(this.#store.records.projects.get(projectId));
    project.withdrawnUserIds = project.withdrawnUserIds.filter((id) => id !== this.#userId(login));
  }

  endSession(login: string): void {
    endSessions(this.#store, this.#userId(login));
  }

  takeFault(method: string, path: string): InjectedFault['what'] | undefined {
    if (path.startsWith('/test/')) return undefined;
    const disturbance = this.#disturbances.find(
      (candidate) => (candidate.method ?? method) === method && new RegExp(candidate.path).test(path),
    );
    if (disturbance === undefined) return undefined;
    if (disturbance.after > 0) {
      disturbance.after -= 1;
      return undefined;
    }
    this.#disturbances = countDown(this.#disturbances, disturbance);
    return disturbance.what;
  }

  takeOperationRefusal(operationType: string): OperationRefusal | undefined {
    const refusal = this.#operationRefusals.find(
      (candidate) => (candidate.operationType ?? operationType) === operationType,
    );
    if (refusal !== undefined) this.#operationRefusals = countDown(this.#operationRefusals, refusal);
    return refusal;
  }

  takeOmittedResult(): boolean {
    if (this.#omittedResults === 0) return false;
    this.#omittedResults -= 1;
    return true;
  }

  #changeByOffice({ companyId }: ProjectRecord): Change {
    const users = [...this.#store.records.users.values()];
    return this.#store.changeBy(
      found(users.find((user) => user.companyId === companyId && user.role === 'ADMIN')),
    );
  }

  #userId(login: string): string {
    return found([...this.#store.records.users.values()].find((user) => user.login === login)).id;
  }
}

/** Counts one use of an entry, and returns the list without the entries that are used up. */
function countDown<Entry extends { times: number }>(entries: Entry[], used: Entry): Entry[] {
  used.times -= 1;
  return entries.filter((entry) => entry.times > 0);
}
