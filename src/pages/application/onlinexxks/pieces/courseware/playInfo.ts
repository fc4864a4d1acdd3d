// Where a film of the video service is played from.
import { useServer, type CallOptions, type Fields } from '@/kit/request'

export const FILM_GONE = '课件视频资源已失效，请联系管理员'
export interface PlayInfo { cover: string, address: string }

export function usePlayInfo() {
  const { post } = useServer()
  /** Undefined when the service doesn't have the film any more. */
  return async function playInfo(videoId: string | undefined, fields: Fields = {}, options: CallOptions = {}): Promise<PlayInfo | undefined> {
    const { COVERURL: cover = '', PLAYURL: address } =
      await post<{ COVERURL: string, PLAYURL: string }>('app/audioOrVideo/getPlayInfo', { videoId, ...fields }, { mayBeEmpty: true, ...options })
    return address ? { cover, address } : undefined
  }
}
