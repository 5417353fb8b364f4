import { getAvatarUrl } from '#/api/iam.ts';
import { Avatar, type AvatarProps } from '#/ui/kit/Avatar.tsx';

interface ProfilePhotoProps extends Pick<AvatarProps, 'name' | 'size'> {
  avatarId: string | null;
}

/** The user's photo, or the initials of the name. */
export function ProfilePhoto({ avatarId, ...rest }: ProfilePhotoProps) {
  return <Avatar {...rest} src={avatarId && getAvatarUrl(avatarId)} />;
}
