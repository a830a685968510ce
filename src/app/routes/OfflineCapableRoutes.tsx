import { memo, type ReactNode } from 'react';
import { Navigate, Route, Routes, useLocation } from 'react-router';
import { MaterialsScreen } from '../../admin/materials/MaterialsScreen.tsx';
import { CloudStorageScreen, PeriodReportScreen } from '../../admin/onDemand.ts';
import { SettingsScreen } from '../../admin/settings/SettingsScreen.tsx';
import type { User } from '../../core/contracts/accounts.ts';
import { onDemand } from '../../core/ui/onDemand.tsx';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import { useHasOpenWrites } from '../../editing/writing/openWrites.ts';
import { FieldObjectRoute } from '../../field-work/route/FieldObjectRoute.tsx';
import { OfflineProjectScreen } from '../../field-work/route/OfflineProjectScreen.tsx';
import { CableScreen } from '../../objects/cables/CableScreen.tsx';
import { KvzScreen } from '../../objects/kvz/KvzScreen.tsx';
import { MuffeScreen } from '../../objects/muffe/MuffeScreen.tsx';
import { PopScreen } from '../../objects/pop/PopScreen.tsx';
import { ProjectAccessGuard } from '../../objects/project/ProjectAccessGuard.tsx';
import { ProjectScreen } from '../../objects/project/ProjectScreen.tsx';
import { SpliceTaskScreen } from '../../objects/splices/SpliceTaskScreen.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import { ProjectMapScreen } from '../../views/map/ProjectMapScreen.tsx';
import { TopologyCadScreen } from '../../views/topology/TopologyCadScreen.tsx';
import { CategoryProjectChooser } from '../hub/CategoryProjectChooser.tsx';
import { HomeScreen } from '../hub/HomeScreen.tsx';
import { MoreScreen } from '../hub/MoreScreen.tsx';
import { MyTasksScreen } from '../hub/MyTasksScreen.tsx';
import { ProjectListScreen } from '../hub/ProjectListScreen.tsx';
import { RoadmapModuleStub } from '../hub/RoadmapModuleStub.tsx';
import { ForAdmins } from './ForAdmins.tsx';
import { RemountPerPath } from './RemountPerPath.tsx';

const ProjectImportWizard = onDemand(
  async () => (await import('../../project-import/ProjectImportWizard.tsx')).default,
);

interface Props {
  readonly viewer: User;
  /** The user confirmed by the server; undefined while the viewer is only known from the device. */
  readonly serverUser: User | undefined;
  /** Called with the user that the server returns after a change of preferences. */
  readonly onUser: (user: User) => void;
}

/** The routes of all screens that also work with the device's data. */
export function OfflineCapableRoutes({ viewer, serverUser, onUser }: Props) {
  const { localOnly } = useOfflineData();
  const { pathname } = useLocation();
  const hasOpenWrites = useHasOpenWrites();
  // A server screen stays while it has unsaved input or an unfinished or failed write, even if the server becomes
  // unreachable.
  const hasServerView = useHeldWhileDirty(serverUser !== undefined && !localOnly, pathname, hasOpenWrites);
  return (
    <RouteTable
      viewer={viewer}
      serverUser={serverUser}
      serverView={hasServerView ? serverUser : undefined}
      onUser={onUser}
    />
  );
}

interface TableProps extends Props {
  /** The user confirmed by the server while screens can use the server; otherwise undefined. */
  readonly serverView: User | undefined;
}

/** Memoized, since the routes would otherwise render again after every change of the device's data. */
const RouteTable = memo(function RouteTable({ viewer, serverUser, serverView, onUser }: TableProps) {
  const importWizard = (
    <ForAdmins user={viewer} otherwise="/projects">
      <ProjectImportWizard user={viewer} />
    </ForAdmins>
  );
  const projectPage = serverView ? (
    <ProjectScreen user={serverView} />
  ) : (
    <OfflineProjectScreen user={viewer} />
  );

  return (
    <Routes>
      <Route path="/" element={<Navigate to="/home" replace />} />
      <Route path="/home" element={<HomeScreen user={viewer} />} />
      <Route path="/materials" element={<MaterialsScreen user={viewer} />} />
      <Route
        path="/cloud-storage"
        element={
          <ForAdmins user={viewer} otherwise="/home">
            <CloudStorageScreen user={viewer} />
          </ForAdmins>
        }
      />
      <Route path="/tasks" element={<MyTasksScreen user={viewer} />} />
      <Route path="/projects" element={<ProjectListScreen user={viewer} />} />
      <Route path="/projects/import" element={importWizard} />
      <Route path="/projects/import/:sessionId" element={importWizard} />
      <Route path="/more" element={<MoreScreen user={viewer} />} />
      <Route path="/settings" element={<SettingsScreen user={viewer} onUser={onUser} />} />
      <Route element={<RemountPerPath />}>
        <Route path="/browse/:category" element={<CategoryProjectChooser user={viewer} />} />
        <Route path="/projects/:id" element={projectPage} />
        <Route
          path="/projects/:id/topology"
          element={whileOpen(<TopologyCadScreen user={serverView ?? viewer} />)}
        />
        <Route
          path="/projects/:id/map"
          element={whileOpen(<ProjectMapScreen user={serverView ?? viewer} />)}
        />
        <Route
          path="/projects/:id/period-report"
          element={whileOpen(<PeriodReportScreen user={serverView ?? viewer} />)}
        />
        <Route path="/projects/:id/:section" element={projectPage} />
        <Route path="/projects/:id/module/:slug" element={<RoadmapModuleStub user={viewer} />} />
        <Route
          path="/projects/:id/kvz/:kvzId/:section?"
          element={
            <FieldObjectRoute
              user={viewer}
              serverDetails={whileOpen(serverUser && <KvzScreen user={serverUser} />)}
            />
          }
        />
        <Route
          path="/projects/:id/muffen/:muffeId/:section?"
          element={
            <FieldObjectRoute
              user={viewer}
              serverDetails={whileOpen(serverUser && <MuffeScreen user={serverUser} />)}
            />
          }
        />
        <Route
          path="/projects/:id/pops/:popId/:section?"
          element={
            <FieldObjectRoute
              user={viewer}
              serverDetails={whileOpen(serverUser && <PopScreen user={serverUser} />)}
            />
          }
        />
        <Route
          path="/projects/:id/cables/:connectionId"
          element={
            <FieldObjectRoute
              user={viewer}
              serverDetails={whileOpen(serverUser && <CableScreen user={serverUser} />)}
            />
          }
        />
        <Route
          path="/projects/:id/splices/:assignmentId"
          element={
            <FieldObjectRoute
              user={viewer}
              serverDetails={whileOpen(serverUser && <SpliceTaskScreen user={serverUser} />)}
            />
          }
        />
      </Route>
      <Route path="*" element={<ConnectionRequiredNotice />} />
    </Routes>
  );
});

function whileOpen(screen: ReactNode) {
  return screen && <ProjectAccessGuard>{screen}</ProjectAccessGuard>;
}
