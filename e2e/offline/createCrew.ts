import type { BrowserContext, Page } from '@playwright/test';
import type { EntryValue } from '../../dev/offline/listFieldEntries.ts';
import { demoPassword } from '../../server/demo/demoPassword.ts';
import { findDemoRecord } from '../../server/findDemoRecord.ts';
import type { ProjectRecord } from '../../server/records/project.ts';
import type { StartedServer } from '../../server/startServer.ts';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';

/** What the crews of one device have entered, and the tabs that they did it in. */
export interface Crew {
  readonly server: StartedServer;
  readonly context: BrowserContext;
  readonly startedAt: string;
  /** The project that they work in. */
  readonly project: ProjectRecord;
  /** Who has signed in on the device. */
  readonly logins: ReadonlySet<string>;
  /** Everything that the device has taken for stored, by the operation's id. */
  readonly entered: Map<string, QueuedOperation>;
  /** True once for every entry that was cut off by the end of its tab: it may be stored or not. */
  readonly takeDoubtful: () => boolean;
  readonly openTab: () => Promise<Page>;
  /** A tab with somebody's vault open, and the project on the device. */
  readonly startWork: (login?: string) => Promise<Page>;
  /** A further tab, or the next one after a start, for whoever was at work on the device. */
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
  /** Takes back a photo that may be on its way. */
  readonly removePhoto: (tab: Page, upload: QueuedOperation) => Promise<QueuedOperation>;
  /** The device's clock goes on for all tabs, or only for some. */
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
    // The network has gone in the middle of it, and may never come back to this tab.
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
              // A tab that is just being opened has no clock yet.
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

/** A cabinet whose checklist is begun. */
export function cabinet(project: ProjectRecord, number = 'KVz 1'): string {
  return findDemoRecord(project.kvz, 'number', number).id;
}

/** A closure and one of its cables, whose markers raise the version of its tick. */
export function closureCable(project: ProjectRecord) {
  return { muffe: findDemoRecord(project.muffen, 'designation', 'M1').id, cable: 'VK 2 Lindenallee' };
}

/** Lets the time pass step by step, each time until the tab has come to rest. */
export async function liveThrough(crew: Crew, tab: Page, milliseconds: number, step = 15_000): Promise<void> {
  for (let passed = 0; passed < milliseconds; passed += step) {
    await crew.letPass(step);
    // The scheduler waits a moment for further changes before it looks at the queue.
    await crew.letPass(300);
    await waitForRest(tab);
  }
}

/** A run that has hardly begun would lose its answers when the time goes on. */
async function waitForRest(tab: Page): Promise<void> {
  await tab.evaluate(async () => {
    for (let quietTimes = 0; quietTimes < 8; quietTimes += 1) {
      await new Promise((resolve) => setTimeout(resolve, 10));
      if (window.device.layer.getSyncState().syncing) quietTimes = 0;
    }
  });
}
