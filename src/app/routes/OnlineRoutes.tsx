import { Route, Routes } from 'react-router';
import { UsersScreen } from '../../admin/accounts/UsersScreen.tsx';
import { ProjectTrashScreen, TrashListScreen } from '../../admin/onDemand.ts';
import { PasswordChangeForm } from '../../admin/PasswordChangeForm.tsx';
import type { User } from '../../core/contracts/accounts.ts';
import { DocumentPage } from '../../documents/onDemand.ts';
import { NetworkPlanning } from '../../network-planning/onDemand.ts';
import { BundleScreen } from '../../objects/bundles/BundleScreen.tsx';
import { NewKvzPage } from '../../objects/kvz/NewKvzPage.tsx';
import { EvsScreen } from '../../objects/pop/EvsScreen.tsx';
import { NewProjectPage } from '../../objects/project/NewProjectPage.tsx';
import { ProjectAccessGuard } from '../../objects/project/ProjectAccessGuard.tsx';
import { ProjectScreen } from '../../objects/project/ProjectScreen.tsx';
import { NewSchachtPage } from '../../objects/schacht/NewSchachtPage.tsx';
import { SchachtScreen } from '../../objects/schacht/SchachtScreen.tsx';
import { SpliceTaskScreen } from '../../objects/splices/SpliceTaskScreen.tsx';
import { ReserveAllocationScreen } from '../../splice-plans/allocation/ReserveAllocationScreen.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { AdminMenuScreen } from '../hub/AdminMenuScreen.tsx';
import { ForAdmins } from './ForAdmins.tsx';
import { RemountPerPath } from './RemountPerPath.tsx';

/** The routes of the screens that need the server. Users with a temporary password must change it first. */
export function OnlineRoutes({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const isAdmin = user.role === 'ADMIN';
  if (user.mustChangePassword) return <PasswordChangeForm required />;

  return (
    <Routes>
      <Route
        path="/projects/new"
        element={
          <ForAdmins user={user} otherwise="/projects">
            <NewProjectPage />
          </ForAdmins>
        }
      />
      <Route path="/admin/trash" element={<TrashListScreen user={user} />} />
      <Route path="/admin/:tool?" element={<AdminMenuScreen user={user} />} />
      {isAdmin && <Route path="/users" element={<UsersScreen user={user} />} />}
      <Route
        path="/projects/:id"
        element={
          <ProjectAccessGuard>
            <RemountPerPath />
          </ProjectAccessGuard>
        }
      >
        <Route path="manage" element={<ProjectTrashScreen user={user} />} />

        {(['network-planning', 'splice-planning'] as const).map((area) => (
          <Route
            key={area}
            path={`${area}/*`}
            element={
              <ForAdmins user={user} otherwise="..">
                <NetworkPlanning area={area} user={user} />
              </ForAdmins>
            }
          />
        ))}
        <Route
          path="kvz/:kvzId/allocate/:muffeId/:connectionId"
          element={<ReserveAllocationScreen user={user} />}
        />

        <Route path="documents/:documentId" element={<DocumentPage user={user} />} />
        <Route path="kvz/new" element={<NewKvzPage />} />
        <Route path="schachts/new" element={<NewSchachtPage />} />
        <Route path="schachts/:schachtId" element={<SchachtScreen user={user} />} />
        <Route path="bundles/:bundleId" element={<BundleScreen user={user} />} />
        <Route path="pops/:popId/evs/:evsId" element={<EvsScreen user={user} />} />
        <Route path="splices/:assignmentId/:section" element={<SpliceTaskScreen user={user} />} />
        <Route path=":section?" element={<ProjectScreen user={user} />} />
      </Route>
      <Route path="*" element={<p role="status">{t('notFound')}</p>} />
    </Routes>
  );
}
