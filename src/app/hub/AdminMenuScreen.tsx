/*
 * Shows administrators either a menu of tools or, if the address names a tool, the list of
 * projects in which to open it. The role is checked first, so other users get an error for both.
 * Several menu entries lead to '/browse/…' addresses, while the rest have screens of their own.
 */
import { Cable, FileSpreadsheet, FileText, KeyRound, Trash2, Users, Wrench } from 'lucide-react';
import { useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { MenuList } from '../../core/ui/MenuList.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CategoryProjectChooser } from './CategoryProjectChooser.tsx';

export function AdminMenuScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { tool } = useParams();
  // The error is built here, without a request, in the form that ErrorState takes.
  if (user.role !== 'ADMIN') return <ErrorState error={new ApiError(403, 'FORBIDDEN')} />;
  // 'users' shows the menu instead, as that tool isn't tied to a project. The key remounts the
  // chooser when the tool changes, so its search text starts empty again.
  if (tool && tool !== 'users') return <CategoryProjectChooser key={tool} user={user} category={tool} />;
  return (
    <>
      <LocalDataBanner />
      <PageHeader title={t('ui339.admin')} />
      <MenuList
        items={[
          { to: '/projects/import', label: t('projectImport.entryButton'), icon: FileSpreadsheet },
          { to: '/admin/trash', label: t('trash.title'), icon: Trash2 },
          { to: '/browse/networkPlanning', label: t('ui339.tools.networkPlanning'), icon: Cable },
          { to: '/users', label: t('ui339.tools.users'), icon: Users },
          { to: '/browse/access', label: t('ui339.tools.access'), icon: KeyRound },
          { to: '/browse/pdf', label: t('ui339.tools.pdf'), icon: FileText },
          { to: '/browse/advanced', label: t('ui339.tools.advanced'), icon: Wrench },
        ]}
      />
    </>
  );
}
