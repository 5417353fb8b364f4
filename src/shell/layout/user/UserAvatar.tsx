/*
 * Draws the signed-in user's picture and name, both from the same account read. Without an avatar
 * id the picture is null, and `Avatar` still gets the name.
 */
import { useAccount } from '#/api/account.ts';
import { getAvatarUrl } from '#/api/iam.ts';
import { shownName } from '#/api/iamRecords.ts';
import { Avatar, type AvatarProps } from '#/ui/kit/Avatar.tsx';

export function UserAvatar({ size }: Pick<AvatarProps, 'size'>) {
  const { data: account } = useAccount();
  const picture = account?.avatar_id ? getAvatarUrl(account.avatar_id) : null;
  return <Avatar name={useUserDisplayName()} src={picture} size={size} />;
}

export function useUserDisplayName(): string {
  return shownName(useAccount().data);
}
