/*
 * Adds an import made from a concept directly to the records of a running server, without an
 * upload, and then sends requests about it through the given client. The draft is kept, since it
 * supplies the path and the version and hash for later requests.
 */
import { findDemoRecord } from './findDemoRecord.ts';
import { addImport } from './project-imports/changeImport.ts';
import { hashModel } from './project-imports/describeSession.ts';
import { type FullImport, isFullImport, modelOf } from './project-imports/modelOf.ts';
import { type Concept, toWorkbook } from './project-imports/samples/Concept.ts';
import type { StartedServer } from './startServer.ts';
import type { TestAnswer, TestClient } from './TestClient.ts';

/** For tests: imports a workbook, and sends requests about this import. */
export class TestImport {
  readonly draft: FullImport;
  readonly path: string;
  readonly #client: TestClient;

  constructor({ store }: StartedServer, client: TestClient, concept: Concept) {
    // The import belongs to the company of `office`, whoever the client is signed in as.
    const user = findDemoRecord(store.records.users, 'login', 'office');
    const draft = addImport(store.records, user.companyId, store.changeBy(user), toWorkbook(concept));
    if (!isFullImport(draft)) throw new Error('A workbook is a full import.');
    this.draft = draft;
    this.path = `/project-imports/${draft.id}`;
    this.#client = client;
  }

  /**
   * Returns the body alone, even of an error answer, so a test that needs the status has to use
   * the client.
   */
  async get(below: string): Promise<unknown> {
    return (await this.#client.get(`${this.path}/${below}`)).body;
  }

  /** Sends the import's current version and model hash, unless the body contains others. */
  send(below: string, body: object): Promise<TestAnswer> {
    // Version and hash are worked out anew for each request. `body` is spread last, so a test can
    // send an outdated `expectedVersion` by naming it there.
    return this.#client.send('POST', `${this.path}/${below}`, {
      expectedVersion: this.draft.version,
      expectedModelHash: hashModel(modelOf(this.draft, 'de')),
      ...body,
    });
  }
}
