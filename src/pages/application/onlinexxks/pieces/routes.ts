// Where the pages of the study area lead.
const AREA = '/pages/application/onlinexxks'

export const routes = {
  home: `${AREA}/home`,
  tasks: `${AREA}/my-tasks`,
  study: `${AREA}/my-study`,
  face: `${AREA}/face/index`,
  exercises: `${AREA}/my-study-detail`,
  exam: `${AREA}/my-exam-stage`,
  result: `${AREA}/my-exam-detail`,
  film: `${AREA}/temp-study-video`,
  document: `${AREA}/temp-study-data`,
  library: `${AREA}/courseware-list`,
  courses: `${AREA}/my-curriculum`,
} as const
