import { findDemoRecord } from './findDemoRecord.ts';
import type { ProjectRecord } from './records/project.ts';
import { type StartedServer, startServer } from './startServer.ts';
import { type TestAnswer, TestClient } from './TestClient.ts';

/** Sends a request to a path below the project's. */
export type Send = (method: string, path: string, body?: object) => Promise<TestAnswer>;

export interface DemoSite {
  readonly server: StartedServer;
  readonly project: ProjectRecord;
  readonly signIn: (login: string) => Promise<Send>;
}

/** For tests: starts a separate server and selects a project by name, by default the one that crews work in. */
export async function startDemoSite(name = 'Auenviertel'): Promise<DemoSite> {
  const server = await startServer({ forTests: true });
  const project = findDemoRecord(server.store.records.projects, 'name', name);
  return {
    server,
    project,
    signIn: async (login) => {
      const client = await TestClient.signedIn(server.address, login);
      return (method, path, body) => client.send(method, `/projects/${project.id}${path}`, body);
    },
  };
}
