import type { BrowserContext, Page } from '@playwright/test';
import type { EntryValue } from '../../dev/offline/listFieldEntries.ts';
import { demoPassword } from '../../server/demo/demoPassword.ts';
import { findDemoRecord } from '../../server/findDemoRecord.ts';
import type { ProjectRecord } from '../../server/records/project.ts';
import type { StartedServer } from '../../server/startServer.ts';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';

/** The users of one device, with their tabs and everything that they have entered. */
export interface Crew {
  readonly server: StartedServer;
  readonly context: BrowserContext;
  readonly startedAt: string;
  /** The project in which they work. */
  readonly project: ProjectRecord;
  /** The users who have signed in on the device. */
  readonly logins: ReadonlySet<string>;
  /** Every operation that the device has reported as stored, by its id. */
  readonly entered: Map<string, QueuedOperation>;
  /**
   * Whether an operation that isn't in `entered` may be an entry whose tab was closed while storing it. Each such
   * entry explains one operation, so this returns true only once for each.
   */
  readonly takeDoubtful: () => boolean;
  readonly openTab: () => Promise<Page>;
  /** Opens a tab, signs the user in and downloads the project. */
  readonly startWork: (login?: string) => Promise<Page>;
  /** Opens another tab, or the first one after a restart, with the vault of the device's last user. */
  readonly continueWork: () => Promise<Page>;
  readonly signIn: (tab: Page, login: string) => Promise<string>;
  readonly enter: (
    tab: Page,
    objectId: string,
    label: string,
    value: EntryValue,
  ) => Promise<QueuedOperation | undefined>;
  readonly comment: (tab: Page, text: string, objectId?: string) => Promise<QueuedOperation | undefined>;
  readonly photograph: (tab: Page, objectId?: string) => Promise<QueuedOperation>;
  /** Removes a photo whose upload may be in flight. */
  readonly removePhoto: (tab: Page, upload: QueuedOperation) => Promise<QueuedOperation>;
  /** Advances the device's clock in all tabs, or only in some. */
  readonly letPass: (milliseconds: number, tabs?: readonly Page[]) => Promise<void>;
}

export function createCrew(server: StartedServer, context: BrowserContext): Crew {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const entered: Crew['entered'] = new Map();
  const startedAt = server.store.now();
  const logins = new Set<string>();
  let doubtful = 0;
  let passed = 0;

  async function note<Queued extends QueuedOperation | undefined>(
    entering: Promise<Queued>,
  ): Promise<Queued> {
    try {
      const queued = await entering;
      if (queued) entered.set(queued.wire.operationId, queued);
      return queued;
    } catch (failure) {
      if (isTabGone(failure)) doubtful += 1;
      throw failure;
    }
  }

  function takeDoubtful(): boolean {
    doubtful -= 1;
    return doubtful >= 0;
  }

  async function openTab(): Promise<Page> {
    const tab = await context.newPage();
    await tab.goto(`/dev/offline.html?ahead=${passed}`).catch(() => undefined);
    if (await tab.evaluate(() => 'device' in window).catch(() => false)) return tab;
    // The connection broke while the page was loading, and may never return in this tab.
    await tab.close();
    return await openTab();
  }

  async function signIn(tab: Page, login: string): Promise<string> {
    const { id } = await tab.evaluate((input) => window.device.signIn(...input), [
      login,
      demoPassword,
    ] as const);
    logins.add(login);
    return id;
  }

  return {
    ...{ server, context, startedAt, project, entered, logins, openTab, signIn, takeDoubtful },
    startWork: async (login = 'crew1') => {
      const tab = await openTab();
      await signIn(tab, login);
      await tab.evaluate((name) => window.device.takeAlong(name), project.name);
      return tab;
    },
    continueWork: async () => {
      const tab = await openTab();
      await tab.evaluate(() => window.device.layer.openDeviceVault());
      return tab;
    },
    enter: async (tab, ...input) => note(tab.evaluate((given) => window.device.enter(...given), input)),
    comment: async (tab, text, objectId = cabinet(project)) =>
      note(tab.evaluate((given) => window.device.comment(...given), [objectId, text] as const)),
    photograph: async (tab, objectId = cabinet(project)) =>
      note(tab.evaluate((id) => window.device.photograph(id), objectId)),
    removePhoto: async (tab, upload) =>
      note(tab.evaluate((queued) => window.device.removePhoto(queued), upload)),
    letPass: async (milliseconds, tabs = context.pages()) => {
      passed += milliseconds;
      await Promise.all(
        tabs.map((tab) =>
          tab
            .evaluate((time) => window.device?.clock.letPass(time), milliseconds)
            .catch((failure) => {
              // A tab that is still loading has no clock yet.
              if (!String(failure).includes('most likely because of a navigation')) throw failure;
            }),
        ),
      );
    },
  };
}

export function isTabGone(failure: unknown): boolean {
  return failure instanceof Error && /has been closed|Target closed|crashed/.test(failure.message);
}

/** Returns the id of a cabinet, by default of one whose checklist is partly done. */
export function cabinet(project: ProjectRecord, number = 'KVz 1'): string {
  return findDemoRecord(project.kvz, 'number', number).id;
}

/** A closure and one of its cables. Markers of the cable increment the version of its direction at the closure. */
export function closureCable(project: ProjectRecord) {
  return { muffe: findDemoRecord(project.muffen, 'designation', 'M1').id, cable: 'VK 2 Lindenallee' };
}

/**
 * Lets time pass in steps, and waits after each step until the tab is idle. On a busy machine a run may start just
 * before a step, so the default is shorter than the timeout of a request.
 */
export async function liveThrough(crew: Crew, tab: Page, milliseconds: number, step = 10_000): Promise<void> {
  for (let passed = 0; passed < milliseconds; passed += step) {
    await crew.letPass(step);
    // The scheduler waits briefly for further changes before it reads the queue.
    await crew.letPass(300);
    await waitForRest(tab);
  }
}

/** Waits until no sync run is in progress. If time passed during a run, its requests would time out. */
async function waitForRest(tab: Page): Promise<void> {
  await tab.evaluate(async () => {
    for (let quietTimes = 0; quietTimes < 8; quietTimes += 1) {
      await new Promise((resolve) => setTimeout(resolve, 10));
      if (window.device.layer.getSyncState().syncing) quietTimes = 0;
    }
  });
}
